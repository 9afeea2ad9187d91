/*
 * English wording for jumping to an original message, with a missing message kept distinct from a
 * failed load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Original message',
  openOriginal: 'Go to original message',
  unavailable: 'This message was deleted or is no longer available.',
  loadError: 'Could not load the message. Check your connection and try again.',
}
