/*
 * Ukrainian texts for jumping to an original message, which may be deleted, unavailable or fail to
 * load.
 */
import type { Texts } from '../measure.ts'

export const chatNavigation: Texts['chatNavigation'] = {
  original: 'Початкове повідомлення',
  openOriginal: 'Перейти до початкового повідомлення',
  unavailable: 'Повідомлення видалено або воно більше недоступне.',
  loadError: 'Не вдалося завантажити повідомлення. Перевірте з’єднання та повторіть.',
}
