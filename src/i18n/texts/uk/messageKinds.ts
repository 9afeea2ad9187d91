/*
 * Ukrainian names for message types, with labels for playing and pausing voice messages.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Голосове повідомлення',
  photo: 'Фото',
  video: 'Відео',
  unavailable: 'Файл недоступний',
  playVoice: 'Відтворити голосове повідомлення',
  pauseVoice: 'Призупинити голосове повідомлення',
}
