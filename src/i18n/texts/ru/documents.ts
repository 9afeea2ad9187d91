/**
 * Russian texts for attaching, reading and paging through a TXT or CSV document. The page text
 * gives "2 / 5" for page 2 and count 5.
 */
export const documents = {
  title: 'Документ',
  pickHint: 'TXT или CSV в UTF-8',
  analyzePrompt: 'Прочитай этот документ и опиши его содержимое.',
  unavailable: 'Оригинал файла недоступен. Прикрепите его ещё раз.',
  unsupported: 'Для анализа выберите TXT или CSV.',
  size: 'Не удалось прочитать документ. Выберите другой файл.',
  encoding: 'Файл содержит данные не в UTF-8. Экспортируйте его в TXT или CSV с кодировкой UTF-8.',
  reading: 'Читаю документ…',
  page: '{{page}} / {{count}}',
  previous: 'Назад',
  next: 'Дальше',
}
