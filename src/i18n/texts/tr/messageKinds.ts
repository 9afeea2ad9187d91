/*
 * Turkish names for message types, with labels for playing and pausing voice.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Sesli mesaj',
  photo: 'Fotoğraf',
  video: 'Video',
  unavailable: 'Dosya kullanılamıyor',
  playVoice: 'Sesli mesajı oynat',
  pauseVoice: 'Sesli mesajı duraklat',
}
