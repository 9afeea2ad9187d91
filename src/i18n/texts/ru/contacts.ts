/**
 * Russian texts for finding people; the two-character search minimum is written into minChars.
 */
export const contacts = {
  title: 'Найти своих',
  yourId: 'ВАШ ИДЕНТИФИКАТОР',
  ready: 'готов',
  openDirect: 'Нажмите, чтобы открыть личный чат',
  addGroup: 'В группу',
  notFound: 'Пользователь не найден',
  minChars: 'Введите минимум 2 символа',
}
