/*
 * Ukrainian words for general use, such as button labels, plus a general and a disk write error.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Скасувати',
  close: 'Закрити',
  save: 'Зберегти',
  back: 'Назад',
  you: 'Ви',
  participant: 'Учасник',
  protected: 'захищено',
  error: 'Не вдалося',
  diskFailed: 'Не вдалося записати на диск. Перевірте, чи є на ньому місце.',
}
