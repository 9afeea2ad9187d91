import type { Texts } from '../index.ts'

export const tabs: Texts['tabs'] = {
  chats: 'Conversas',
  people: 'Pessoas',
  profile: 'Perfil',
}
