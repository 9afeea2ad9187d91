import type { Conversation } from '../../messaging/index.ts'

const group = {
  rename: 'Переименовать группу',
  name: 'Название группы',
  photo: 'Фото группы',
  changePhoto: 'Изменить фото группы',
  removePhoto: 'Удалить фото группы',
}

const aiRoom: typeof group = {
  rename: 'Переименовать AI-комнату',
  name: 'Название AI-комнаты',
  photo: 'Фото AI-комнаты',
  changePhoto: 'Изменить фото AI-комнаты',
  removePhoto: 'Удалить фото AI-комнаты',
}

/** A room with agents is a group too, and is called by its own name. */
export const wordsFor = (chat: Conversation) => (chat.aiRoom ? aiRoom : group)
