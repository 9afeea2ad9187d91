/*
 * French names for message types, plus the play and pause labels for voice.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Message vocal',
  photo: 'Photo',
  video: 'Vidéo',
  unavailable: 'Fichier indisponible',
  playVoice: 'Écouter le message vocal',
  pauseVoice: 'Mettre le message vocal en pause',
}
