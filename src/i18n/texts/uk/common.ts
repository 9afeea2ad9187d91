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
}
