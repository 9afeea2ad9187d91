/*
 * Keeps theme, language and link previews in a store that components can watch, and writes each
 * choice to the key-value store. It starts with the system's values; restore then reads the stored
 * ones and sets ready. The setters change the store before they write to the disk, so the page
 * doesn't wait for storage.
 */
import { createStore } from 'zustand/vanilla'
import { isLanguageCode, type LanguageCode } from '../../i18n/index.ts'
import type { Theme } from '../../ui/index.ts'
import { storageKeys, type KeyValue } from '../storage/index.ts'

type PreferencesState = {
  theme: Theme
  language: LanguageCode
  linkPreviews: boolean
  /** The stored ones have been read. */
  ready: boolean
}

type Options = {
  store: Pick<KeyValue, 'getMany' | 'set'>
  /** What the system prefers, for those who have never chosen. */
  systemTheme: Theme
  systemLanguage: LanguageCode
  changeLanguage: (code: LanguageCode) => Promise<void>
  clearLinkPreviews: () => void
}

export type Preferences = ReturnType<typeof createPreferences>

export function createPreferences({
  store: stored,
  systemTheme,
  systemLanguage,
  changeLanguage,
  clearLinkPreviews,
}: Options) {
  const store = createStore<PreferencesState>(() => ({
    theme: systemTheme,
    language: systemLanguage,
    linkPreviews: true,
    ready: false,
  }))
  // Number of the latest language choice; a slower, earlier one sees that it has been overtaken.
  let languageTurn = 0

  return {
    store,

    restore: async () => {
      // The names rely on getMany answering in the order of the keys.
      const [theme, language, linkPreviews] = await stored.getMany([
        storageKeys.theme,
        storageKeys.language,
        storageKeys.linkPreviews,
      ])
      const code = isLanguageCode(language) ? language : systemLanguage
      // Comes before the state is set, so ready turns true only when the language has been loaded.
      await changeLanguage(code)
      // One update for all fields, so nobody sees ready beside values that aren't restored yet.
      // Missing or unknown texts give the system's theme, and previews stay on unless 'false' is
      // stored.
      store.setState({
        theme: theme === 'dark' || theme === 'light' ? theme : systemTheme,
        language: code,
        linkPreviews: linkPreviews !== 'false',
        ready: true,
      })
    },

    setTheme: async (theme: Theme) => {
      store.setState({ theme })
      await stored.set(storageKeys.theme, theme)
    },

    setLanguage: async (language: LanguageCode) => {
      const turn = ++languageTurn
      await changeLanguage(language)
      // Choosing 'de' and then 'tr' gives turns 1 and 2; if 'de' loads last, it stops here with 1
      // against 2.
      if (turn !== languageTurn) return // another one was chosen while this one loaded
      store.setState({ language })
      await stored.set(storageKeys.language, language)
    },

    setLinkPreviews: async (linkPreviews: boolean) => {
      store.setState({ linkPreviews })
      // Turning previews off also drops those already gathered; turning them on clears nothing.
      if (!linkPreviews) clearLinkPreviews()
      await stored.set(storageKeys.linkPreviews, String(linkPreviews))
    },
  }
}
