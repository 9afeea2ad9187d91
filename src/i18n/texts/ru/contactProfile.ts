/**
 * Russian texts for another person's profile: messaging them, copying their login, last activity
 * and the privacy note.
 */
export const contactProfile = {
  title: 'Профиль',
  message: 'Сообщение',
  copy: 'Копировать логин',
  copied: 'Скопировано',
  copyFailed: 'Не удалось скопировать логин',
  lastSeen: 'Активность:',
  privacy: 'Приватность',
  privateChat: 'Защищённый личный чат',
  secureHint: 'Сообщения и файлы шифруются на ваших устройствах до отправки.',
  notFound: 'Профиль не найден',
}
