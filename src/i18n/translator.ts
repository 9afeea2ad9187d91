/** Texts by key; a key may hold a group of further keys. */
export type TextTree = { readonly [key: string]: string | TextTree | undefined }

export type Values = { readonly [name: string]: string | number | undefined } & {
  /** Chooses the plural form. */
  readonly count?: number
  /** The answer when no language has the key. */
  readonly defaultValue?: string
}

type Source<Code> = (code: Code) => Promise<TextTree>

export interface Translate<Key extends string> {
  (key: Key, values?: Values): string
  (key: string, values: Values & { readonly defaultValue: string }): string
}

/**
 * Speaks one language at a time and loads it when it is first asked for. What that language can't say, the
 * fallback says.
 */
export function createTranslator<Code extends string, Key extends string>({
  language,
  fallback,
  isWhole = () => false,
  loadTexts,
}: {
  language: Code
  fallback: Code
  /** Such a language lacks nothing, and is loaded without the fallback. */
  isWhole?: (code: Code) => boolean
  loadTexts: Source<Code>
}) {
  const sources = new Set([loadTexts])
  const phrasebooks = new Map<Code, ReturnType<typeof createPhrasebook<Code>>>()
  const listeners = new Set<() => void>()
  let voice = createVoice(language)
  let wanted = language

  function find(code: Code, key: string, count?: number) {
    return phrasebooks.get(code)?.find(key, count) ?? phrasebooks.get(fallback)?.find(key, count)
  }

  function say(code: Code, key: string, values: Values = {}) {
    const text = find(code, key, values.count) ?? values.defaultValue ?? key
    return text.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name] ?? ''))
  }

  // Each language has a `t` of its own, so that whatever remembers `t` notices the change.
  function createVoice(code: Code): { language: Code; t: Translate<Key> } {
    return { language: code, t: (key: string, values?: Values) => say(code, key, values) }
  }

  async function load(code: Code) {
    const phrasebook = phrasebooks.get(code) ?? createPhrasebook(code)
    phrasebooks.set(code, phrasebook)
    for (const source of sources) await phrasebook.read(source) // one that is added meanwhile is read, too
  }

  /** Makes a language ready to be spoken without a wait. */
  async function loadLanguage(code: Code) {
    await Promise.all([load(code), isWhole(code) || load(fallback)])
  }

  async function changeLanguage(code: Code) {
    wanted = code
    await loadLanguage(code)
    if (wanted === code) speak(code) // otherwise a later choice has overtaken this one
  }

  function speak(code: Code) {
    voice = createVoice(code)
    for (const listener of listeners) listener()
  }

  /** Adds texts that only some need: to the current language, and to each that is spoken later. */
  async function addTexts(source: Source<Code>) {
    sources.add(source)
    if (phrasebooks.get(voice.language)?.hasRead(source)) return
    await loadLanguage(voice.language)
    speak(voice.language)
  }

  const t: Translate<Key> = (key: string, values?: Values) => say(voice.language, key, values)

  return {
    t,
    exists: (key: string): key is Key => find(voice.language, key) !== undefined,
    get language() {
      return voice.language
    },
    get resolvedLanguage() {
      return voice.language
    },
    /** The current language with its own `t`: another object after each change. */
    get voice() {
      return voice
    },
    loadLanguage,
    changeLanguage,
    addTexts,
    subscribe: (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

function createPhrasebook<Code extends string>(code: Code) {
  const phrases = new Map<string, string>()
  const plural = new Intl.PluralRules(code)
  const sourcesRead = new Set<Source<Code>>()

  function write(tree: TextTree, path = '') {
    for (const [key, text] of Object.entries(tree)) {
      if (typeof text === 'string') phrases.set(path + key, text)
      else if (text) write(text, `${path}${key}.`)
    }
  }

  return {
    hasRead: (source: Source<Code>) => sourcesRead.has(source),
    async read(source: Source<Code>) {
      if (sourcesRead.has(source)) return
      write(await source(code))
      sourcesRead.add(source)
    },
    find(key: string, count?: number) {
      if (count === undefined) return phrases.get(key)
      // "other" is every language's form for the rest, such as the millions that Spanish sets apart.
      return phrases.get(`${key}_${plural.select(count)}`) ?? phrases.get(key) ?? phrases.get(`${key}_other`)
    },
  }
}
