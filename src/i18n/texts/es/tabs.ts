import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Chats',
  people: 'Personas',
  profile: 'Perfil',
}
