/**
 * Russian texts for chat search, the encryption note and empty lists.
 */
export const chats = {
  search: 'Поиск по чатам',
  encrypted: 'Сообщения и файлы шифруются до отправки',
  empty: 'Здесь появятся ваши чаты',
  emptySearch: 'Ничего не найдено',
}
