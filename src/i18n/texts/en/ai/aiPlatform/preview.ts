/*
 * Gives the English notices for features whose screen is there but whose backend is still to be
 * connected.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * Each notice describes a present state, and payout says outright that nothing was created. Once a
 * feature works, its notice no longer holds.
 */
export const preview: AiTexts['aiPlatform']['preview'] = {
  title: 'Integration adapter',
  connection:
    'This screen is ready, but the OAuth/API authorization flow must be connected on the protected backend before this service can be activated.',
  browser:
    'The browser-session interface is ready, but starting or restarting a remote browser requires the protected browser runtime.',
  provider:
    'Custom provider keys must be added through the protected backend secret flow; they are never saved on this device.',
  payout:
    'Payout requests require the creator payout backend and verified account details. No payout was created.',
}
