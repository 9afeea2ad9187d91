/**
 * Russian names for message types, with labels for voice playback.
 */
export const messageKinds = {
  voice: 'Голосовое сообщение',
  photo: 'Фото',
  video: 'Видео',
  unavailable: 'Файл недоступен',
  playVoice: 'Воспроизвести голосовое сообщение',
  pauseVoice: 'Поставить голосовое сообщение на паузу',
}
