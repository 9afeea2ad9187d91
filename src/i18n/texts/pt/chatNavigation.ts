/*
 * Portuguese texts for jumping to an original message.
 */
import type { Texts } from '../measure.ts'

/**
 * A message that is gone and a failed load read differently; only the latter suggests retrying.
 */
export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Mensagem original',
  openOriginal: 'Ir para a mensagem original',
  unavailable: 'Esta mensagem foi eliminada ou já não está disponível.',
  loadError: 'Não foi possível carregar a mensagem. Verifique a ligação e tente novamente.',
}
