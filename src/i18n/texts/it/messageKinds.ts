/*
 * Italian names for voice, photo and video messages, plus the voice playback controls.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Messaggio vocale',
  photo: 'Foto',
  video: 'Video',
  unavailable: 'File non disponibile',
  playVoice: 'Riproduci messaggio vocale',
  pauseVoice: 'Metti in pausa il messaggio vocale',
}
