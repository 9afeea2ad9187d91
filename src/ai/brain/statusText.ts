/**
 * Chooses the sentence shown for a failed or waiting request, in English, Russian or Ukrainian. A
 * failure is first sorted into a kind by its text and status; then either the service's own words
 * are shown or the prepared text of that kind.
 */
type Kind = 'timeout' | 'network' | 'auth' | 'rate' | 'unavailable' | 'server' | 'incomplete'
type Language = 'en' | 'ru' | 'uk'

/**
 * The nested Record makes the type check fail if a kind lacks one of the languages.
 */
const texts: Record<Kind, Record<Language, string>> = {
  timeout: {
    en: 'Brain is still completing this task in the background.',
    ru: 'Brain продолжает выполнять задачу в фоне.',
    uk: 'Brain продовжує виконувати завдання у фоні.',
  },
  network: {
    en: 'Brain is waiting for the connection to recover and will continue this task.',
    ru: 'Brain ждёт восстановления связи и продолжит задачу.',
    uk: 'Brain чекає відновлення зв’язку та продовжить завдання.',
  },
  auth: {
    en: 'The Brain server rejected the current session or room access. Reopen the room or sign in again, then retry.',
    ru: 'Сервер Brain отклонил текущую сессию или доступ к комнате. Откройте комнату заново или войдите снова, затем повторите запрос.',
    uk: 'Сервер Brain відхилив поточну сесію або доступ до кімнати. Відкрийте кімнату знову або повторно ввійдіть, а потім повторіть запит.',
  },
  rate: {
    en: 'Brain will continue this task when the connected service is ready.',
    ru: 'Brain продолжит задачу, когда подключённый сервис будет готов.',
    uk: 'Brain продовжить завдання, коли підключений сервіс буде готовий.',
  },
  unavailable: {
    en: 'Brain is restoring the connection and will continue this task.',
    ru: 'Brain восстанавливает связь и продолжит задачу.',
    uk: 'Brain відновлює зв’язок і продовжить завдання.',
  },
  server: {
    en: 'Brain is recovering this task and will continue in the background.',
    ru: 'Brain восстанавливает выполнение и продолжит задачу в фоне.',
    uk: 'Brain відновлює виконання та продовжить завдання у фоні.',
  },
  incomplete: {
    en: 'Brain is verifying the result and will continue this task.',
    ru: 'Brain проверяет результат и продолжит задачу.',
    uk: 'Brain перевіряє результат і продовжить завдання.',
  },
}

/**
 * Reads what stands before the first hyphen: 'uk-UA' gives uk, while 'de-DE' and an empty locale
 * give English.
 */
const languageOf = (locale: string): Language => {
  const language = locale.toLowerCase().split('-')[0]
  return language === 'ru' || language === 'uk' ? language : 'en'
}

export const brainStatusText = (locale: string, kind: Kind) => texts[kind][languageOf(locale)]

/**
 * Allows up to 24 characters between the two parts, so 'request has timed out' matches.
 */
const TIMEOUT = /(?:signal|request|function|execution).{0,24}timed?\s*out|timeout|deadline exceeded/iu
const RATE = /(?:rate limit|credit balance|quota|лимит)/iu
const OVERLOAD = /(?:overloaded|high demand|provider unavailable)/iu
/** What only those who build the service understand. */
const INTERNAL =
  /(?:\b(?:video|image|mail|database|browser)\.(?:generate|read|write|send|execute)\b|server\s+(?:did\s+not|failed\s+to)|сервер\s+не\s+(?:предоставил|вернул)|mandatory\s+brain|chief\s+(?:ai\s+)?review|task\s*contract|roomtools|execution\s+evidence|edge function|signal timed out|ai[- ]сервис\s+временно\s+перегруж)/iu

export const isTimeout = (text: string) => TIMEOUT.test(text)

/** What people read of a failed request; `status` 0: there was no answer. */
export function describeRunFailure(said: string, status: number, locale: string): string {
  const text = said.trim()
  const kind = kindOf(text, status)
  // The service's words are shown just for statuses 1 to 499, and not if they are empty or hold an
  // internal term.
  const isForPeople = text && !INTERNAL.test(text) && status >= 1 && status <= 499
  // 'Room is full' with status 400 is shown as it came; with 500 it gives way to the prepared
  // server text. For other kinds the prepared text wins whatever was said.
  return kind === 'server' && isForPeople ? text : brainStatusText(locale, kind)
}

/**
 * The first match wins, so the order matters: 'deadline exceeded' with 504 is a timeout, not
 * unavailable, and 401 stays auth even if the text speaks of a quota. A 400 that mentions a quota
 * becomes rate. 'incomplete' doesn't come from here; it is there for callers of brainStatusText.
 */
function kindOf(text: string, status: number): Kind {
  if (isTimeout(text)) return 'timeout'
  if (status === 0) return 'network'
  if (status === 401 || status === 403) return 'auth'
  if (status === 429 || RATE.test(text)) return 'rate'
  if ([502, 503, 504].includes(status) || OVERLOAD.test(text)) return 'unavailable'
  return 'server'
}
