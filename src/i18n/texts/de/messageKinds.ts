/*
 * Gives the German names of message kinds and the voice playback labels.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Sprachnachricht',
  photo: 'Foto',
  video: 'Video',
  unavailable: 'Datei nicht verfügbar',
  playVoice: 'Sprachnachricht abspielen',
  pauseVoice: 'Sprachnachricht anhalten',
}
