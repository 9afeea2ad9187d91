import type { AlertTone, QueuedAlert } from './alertQueue.ts'

// In this order: a text that reports both a success and an error counts as a success.
const signs: [AlertTone, string[]][] = [
  [
    'success',
    ['включено', 'выключено', 'создан', 'готово', 'успеш', 'enabled', 'disabled', 'created', 'success'],
  ],
  [
    'warning',
    ['нужен', 'пока не', 'недоступ', 'внимание', 'группов', 'permission', 'required', 'unavailable'],
  ],
  ['danger', ['не удалось', 'не сохран', 'не отправ', 'ошиб', 'failed', 'error']],
]

/** What the alert says of itself, else what its words sound like. */
export function alertTone({ title, message, buttons, options }: QueuedAlert): AlertTone {
  if (options?.tone) return options.tone
  if (buttons?.some((button) => button.style === 'destructive')) return 'danger'
  const text = `${title} ${message ?? ''}`.toLocaleLowerCase()
  return signs.find(([, words]) => words.some((word) => text.includes(word)))?.[0] ?? 'info'
}
