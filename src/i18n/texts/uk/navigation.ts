/*
 * Ukrainian texts for the main sections and the call list, including its empty, failed and
 * load-more states.
 */
import type { Texts } from '../measure.ts'

export const navigation: Texts['navigation'] = {
  contacts: 'Контакти',
  calls: 'Дзвінки',
  settings: 'Налаштування',
  empty: 'Дзвінків поки немає',
  emptyHint: 'Тут з’являться вхідні, вихідні та пропущені дзвінки.',
  loadError: 'Не вдалося завантажити дзвінки. Перевірте з’єднання.',
  retry: 'Повторити',
  more: 'Показати ще',
  openChat: 'Відкрити чат',
  callError: 'Не вдалося зателефонувати',
}
