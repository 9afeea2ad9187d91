/**
 * Russian words for general use, plus a general and a disk write error.
 */
export const common = {
  cancel: 'Отмена',
  close: 'Закрыть',
  save: 'Сохранить',
  back: 'Назад',
  you: 'Вы',
  participant: 'Участник',
  protected: 'защищено',
  error: 'Не получилось',
  diskFailed: 'Не удалось записать на диск. Проверьте, есть ли на нём место.',
}
