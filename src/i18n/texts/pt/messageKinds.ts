/*
 * Portuguese names for voice, photo and video messages, with labels for voice playback.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Mensagem de voz',
  photo: 'Foto',
  video: 'Vídeo',
  unavailable: 'Ficheiro indisponível',
  playVoice: 'Reproduzir mensagem de voz',
  pauseVoice: 'Pausar mensagem de voz',
}
