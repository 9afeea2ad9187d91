/*
 * Ukrainian texts for attaching, reading and paging through a TXT or CSV document.
 */
import type { Texts } from '../measure.ts'

/**
 * analyzePrompt is worded as a request to whoever reads the document, unlike the hints to the
 * user.
 */
export const documents: Texts['documents'] = {
  title: 'Документ',
  pickHint: 'TXT або CSV в UTF-8',
  analyzePrompt: 'Прочитай цей документ і опиши його вміст.',
  unavailable: 'Оригінал файлу недоступний. Прикріпіть його ще раз.',
  unsupported: 'Для аналізу виберіть TXT або CSV.',
  size: 'Не вдалося прочитати документ. Виберіть інший файл.',
  encoding: 'Файл містить дані не в UTF-8. Експортуйте його в TXT або CSV з кодуванням UTF-8.',
  reading: 'Читаю документ…',
  page: '{{page}} / {{count}}',
  previous: 'Назад',
  next: 'Далі',
}
