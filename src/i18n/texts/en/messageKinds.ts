/*
 * English names for message types, plus the play and pause labels for voice.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Voice message',
  photo: 'Photo',
  video: 'Video',
  unavailable: 'File unavailable',
  playVoice: 'Play voice message',
  pauseVoice: 'Pause voice message',
}
