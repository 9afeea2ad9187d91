/*
 * Runs the translator on small in-memory texts in place of real language files. The cases follow a
 * key from lookup through plural choice and fallback to filled-in values, then cover switching
 * languages, including slow and failing loads, and texts added later. Each test builds its own
 * speaker, so no loaded texts or listeners carry over. The last table checks which language a
 * device's preferences lead to.
 */
import { describe, expect, test, vi } from 'vitest'
import { deviceLanguage } from './languages.ts'
import { createTranslator, type TextTree, type Values } from './translator.ts'

/**
 * The gaps matter: Spanish has no `member_many`, German has only `chat.send`, and `files` exists
 * only in Russian. `too_many` ends like a plural form but is an ordinary key.
 */
const texts: Record<string, TextTree> = {
  ru: {
    chat: {
      send: 'Отправить',
      member_one: '{{count}} чел.',
      member_few: '{{count}} человека',
      member_many: '{{count}} человек',
    },
    files: {
      left_one: 'ещё {{count}} файл',
      left_few: 'ещё {{count}} файла',
      left_many: 'ещё {{count}} файлов',
    },
    errors: { too_many: 'Слишком много попыток' },
  },
  es: {
    chat: { send: 'Enviar', member_one: '{{count}} miembro', member_other: '{{count}} miembros' },
    page: { of: '{{page}} / {{count}}', greeting: 'Hola, {{name}}: {{name}}' },
  },
  de: { chat: { send: 'Senden' } },
}

const createSpeaker = (loadTexts = async (code: string) => texts[code]) =>
  createTranslator<string, string>({ language: 'es', fallback: 'ru', loadTexts })

describe('a text', () => {
  // For 1,000,000 Spanish rules pick "many"; with no `member_many` or plain `member`,
  // `member_other` answers before Russian is asked. For 21 Spanish has no `files.left` at all, so
  // Russian rules pick "one". `$&` and `{{name}}` inside a value stay literal because a replacer
  // function supplies the value and its result isn't scanned again.
  const cases: [string, string, Values | undefined, string][] = [
    ['speaks the chosen language', 'chat.send', undefined, 'Enviar'],
    ['falls back to Russian', 'errors.too_many', undefined, 'Слишком много попыток'],
    ['takes the form that the number asks for', 'chat.member', { count: 1 }, '1 miembro'],
    [
      'keeps to its language when a rare form is missing',
      'chat.member',
      { count: 1_000_000 },
      '1000000 miembros',
    ],
    ['counts by Russian rules where Russian stands in', 'files.left', { count: 21 }, 'ещё 21 файл'],
    ['without forms serves every number', 'page.of', { page: 2, count: 5 }, '2 / 5'],
    [
      'takes values as they are',
      'page.greeting',
      { name: '$& <b>{{name}}' },
      'Hola, $& <b>{{name}}: $& <b>{{name}}',
    ],
    ['that nobody has is the default', 'agents.writer', { defaultValue: 'Writer' }, 'Writer'],
    ['that nobody has is its key', 'agents.writer', undefined, 'agents.writer'],
    ['is no group', 'errors', undefined, 'errors'],
  ]
  test.each(cases)('%s', async (_, key, values, expected) => {
    const speaker = createSpeaker()
    // Loading is enough here: the speaker starts with Spanish as its voice, and Russian is loaded
    // alongside.
    await speaker.loadLanguage('es')
    expect(speaker.t(key, values)).toBe(expected)
  })

  test('exists in the language or in Russian', async () => {
    const speaker = createSpeaker()
    await speaker.loadLanguage('es')
    // `errors` is false because only strings are stored, under their full path; a group leaves no
    // entry.
    expect(['page.of', 'errors.too_many', 'errors.unheard_of', 'errors'].map(speaker.exists)).toEqual([
      true,
      true,
      false,
      false,
    ])
  })
})

describe('a change of language', () => {
  test('is told once its texts are there, with a new `t`', async () => {
    const speaker = createSpeaker()
    await speaker.changeLanguage('es')
    const { t } = speaker.voice
    // Asking for the text inside the listener proves that the voice was already switched when
    // listeners were told.
    const heard = vi.fn(() => speaker.t('chat.send'))
    speaker.subscribe(heard)
    await speaker.changeLanguage('de')
    expect(heard).toHaveReturnedWith('Senden')
    expect(speaker.language).toBe('de')
    expect(speaker.voice.t).not.toBe(t)
  })

  test('that loads slowly does not undo a later one', async () => {
    const slow = Promise.withResolvers<TextTree>()
    const speaker = createSpeaker(async (code) => (code === 'es' ? slow.promise : texts[code]))
    const first = speaker.changeLanguage('es')
    await speaker.changeLanguage('de')
    slow.resolve(texts.es)
    // The Spanish change must finish before the check, or its chance to overwrite German would go
    // untested.
    await first
    expect(speaker.t('chat.send')).toBe('Senden')
  })

  test('that fails leaves the language and can be tried again', async () => {
    let broken = true
    const speaker = createSpeaker(async (code) => {
      if (code === 'de' && broken) throw new Error('file_unreadable')
      return texts[code]
    })
    await speaker.changeLanguage('es')
    await expect(speaker.changeLanguage('de')).rejects.toThrow('file_unreadable')
    expect(speaker.t('chat.send')).toBe('Enviar')
    // The failed source was not marked as read, so the same call reads it again.
    broken = false
    await speaker.changeLanguage('de')
    expect(speaker.t('chat.send')).toBe('Senden')
  })
})

describe('texts that are added later', () => {
  // The dot in `kling3.0_pro` is harmless, since paths are joined into one flat key and never
  // split.
  const further: Record<string, TextTree> = {
    es: { chat: { ask: 'Preguntar' }, models: { 'kling3.0_pro': 'Vídeo' } },
    de: { chat: { ask: 'Fragen' } },
  }
  // Passes the same function each time: sources are told apart by identity, so a new closure would
  // be read and announced again.
  const addTo = (speaker: ReturnType<typeof createSpeaker>) => speaker.addTexts(readFurther)
  const readFurther = async (code: string) => further[code] ?? {}

  test('join those that are there, are told once, and come along into other languages', async () => {
    const speaker = createSpeaker()
    await speaker.changeLanguage('es')
    const heard = vi.fn(() => speaker.t('chat.ask'))
    speaker.subscribe(heard)
    await addTo(speaker)
    await addTo(speaker)
    expect(heard.mock.results.map(({ value }) => value)).toEqual(['Preguntar'])
    expect(speaker.t('chat.send')).toBe('Enviar')
    expect(speaker.t('models.kling3.0_pro')).toBe('Vídeo')
    await speaker.changeLanguage('de')
    expect(speaker.t('chat.ask')).toBe('Fragen')
  })

  test('reach a language that is just being loaded', async () => {
    const slow = Promise.withResolvers<TextTree>()
    const speaker = createSpeaker(async (code) => (code === 'de' ? slow.promise : texts[code]))
    await speaker.changeLanguage('es')
    const change = speaker.changeLanguage('de')
    // German is still waiting for its first source; its loop over the set also visits the one
    // added now.
    await addTo(speaker)
    slow.resolve(texts.de)
    await change
    expect([speaker.t('chat.send'), speaker.t('chat.ask')]).toEqual(['Senden', 'Fragen'])
  })
})

// Belarusian leads to Russian even with English next in the list, and so does an empty list.
test.each([
  [['pt-BR', 'en'], 'pt'],
  [['be-BY', 'en-US'], 'ru'],
  [['zh-Hant-TW'], 'ru'],
  [[], 'ru'],
])('a device that prefers %j starts in %s', (locales, expected) => {
  expect(deviceLanguage(locales)).toBe(expected)
})
