/**
 * Russian names for the chats, people and profile tabs.
 */
export const tabs = {
  chats: 'Чаты',
  people: 'Люди',
  profile: 'Профиль',
}
