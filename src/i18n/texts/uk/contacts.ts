/*
 * Ukrainian texts for finding people; minChars spells out the two-character minimum instead of
 * taking a placeholder.
 */
import type { Texts } from '../measure.ts'

export const contacts: Texts['contacts'] = {
  title: 'Знайти своїх',
  yourId: 'ВАШ ІДЕНТИФІКАТОР',
  ready: 'готовий',
  openDirect: 'Натисніть, щоб відкрити приватний чат',
  addGroup: 'До групи',
  notFound: 'Користувача не знайдено',
  minChars: 'Введіть щонайменше 2 символи',
}
