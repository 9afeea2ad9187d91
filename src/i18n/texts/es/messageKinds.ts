/*
 * Spanish names for message types, plus the play and pause labels for voice.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Mensaje de voz',
  photo: 'Foto',
  video: 'Vídeo',
  unavailable: 'Archivo no disponible',
  playVoice: 'Reproducir mensaje de voz',
  pauseVoice: 'Pausar mensaje de voz',
}
