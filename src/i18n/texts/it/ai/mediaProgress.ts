/*
 * Italian status lines for a video being generated, saved to the chat or checked again.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * `accepted` borrows the English string because `AiTexts` requires the key.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'In attesa del video generato.',
  delivering: 'Salvataggio del video nella chat.',
  retrying: 'Controllo del video già avviato. Non viene avviata una nuova generazione.',
  accepted: english.accepted, // not translated yet
}
