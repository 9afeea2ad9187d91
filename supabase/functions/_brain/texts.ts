// What the service itself says in a room, in the languages in which the page words its own notices there.
const texts = {
  silent: {
    ru: 'Модель ИИ не отвечает. Попробуйте ещё раз позже.',
    uk: 'Модель ШІ не відповідає. Спробуйте ще раз пізніше.',
    en: 'The AI model does not answer. Try again later.',
  },
  rejected: {
    ru: 'Сервис модели ИИ отклонил запрос. Проверьте, как она подключена.',
    uk: 'Сервіс моделі ШІ відхилив запит. Перевірте, як її підключено.',
    en: 'The AI model’s service refused the request. Check how it is connected.',
  },
  unclear: {
    ru: 'Модель ИИ отвечает непонятно. Попробуйте ещё раз или выберите другую модель.',
    uk: 'Модель ШІ відповідає незрозуміло. Спробуйте ще раз або виберіть іншу модель.',
    en: 'The AI model’s answers make no sense. Try again, or choose another model.',
  },
  cut: {
    ru: 'Ответ слишком длинный, это только его начало.',
    uk: 'Відповідь задовга, це лише її початок.',
    en: 'The answer is too long: this is only its beginning.',
  },
  endless: {
    ru: 'Задача заняла слишком много шагов и остановлена. Попробуйте разделить её на части.',
    uk: 'Завдання зайняло забагато кроків і зупинене. Спробуйте поділити його на частини.',
    en: 'The task took too many steps and was stopped. Try splitting it into parts.',
  },
  lost: {
    ru: 'Сервис больше не может прочитать эту задачу. Начните её заново.',
    uk: 'Сервіс більше не може прочитати це завдання. Почніть його заново.',
    en: 'The service can no longer read this task. Begin it anew.',
  },
  forgotten: {
    ru: 'Сообщения в этом чате исчезают сами, и задача, которая ждала вас, закончилась вместе с ними.',
    uk: 'Повідомлення в цьому чаті зникають самі, і завдання, яке чекало на вас, закінчилося разом із ними.',
    en: 'Messages in this chat disappear by themselves, and the task that was waiting for you ended with them.',
  },
  budget: {
    ru: 'Бюджет задачи исчерпан. Увеличьте его, чтобы продолжить.',
    uk: 'Бюджет завдання вичерпано. Збільште його, щоб продовжити.',
    en: 'The task’s budget is used up. Raise it to go on.',
  },
  uncertain: {
    ru: 'Неизвестно, выполнилось ли действие. Проверьте это на месте, прежде чем повторять:',
    uk: 'Невідомо, чи виконалася дія. Перевірте це на місці, перш ніж повторювати:',
    en: 'It is not known whether this was carried out. Check it there before repeating it:',
  },
  deaf: {
    ru: 'AI-команда пока не понимает голосовые сообщения: напишите текстом.',
    uk: 'AI-команда поки не розуміє голосових повідомлень: напишіть текстом.',
    en: 'The AI team cannot understand voice messages yet: please write instead.',
  },
  noModel: {
    ru: 'К серверу пока не подключена модель ИИ.',
    uk: 'До сервера ще не підключено модель ШІ.',
    en: 'No AI model is connected to the server yet.',
  },
} as const

/**
 * Picks one fixed text by its key and the reader's locale. Nothing is filled in or appended:
 * `uncertain` ends with a colon, so naming the action after it is left to the caller. A card that
 * could not be opened gets the locale 'ru' in store.ts, and with that locale the text comes out in
 * Russian.
 */
export function say(what: keyof typeof texts, locale: string): string {
  // Only the part before the first hyphen counts, in lower case: 'uk-UA' and 'UK' both give 'uk'.
  // An underscore does not separate, so 'ru_RU' stays 'ru_ru' and ends up in English below.
  const language = locale.toLowerCase().split('-')[0]
  // Whatever is neither Russian nor Ukrainian falls back to English, so 'de-DE' still gets a text
  // and each entry needs its `en`. The comparison also narrows `language` to keys that the entries
  // have. A further language therefore has to be added in both places: in the entries above and in
  // this condition, without which its texts would not be chosen.
  return texts[what][language === 'ru' || language === 'uk' ? language : 'en']
}
