/*
 * Checks that preferences survive a restart, that overlapping language changes end with the latest
 * choice, and that unknown stored texts fall back to the defaults. A Map plays the disk: two calls
 * of start with the same Map are two runs of the program.
 */
import { expect, test } from 'vitest'
import type { LanguageCode } from '../../i18n/index.ts'
import { createPreferences } from './preferences.ts'

function start(texts: Map<string, string>, load: (code: LanguageCode) => Promise<void> = async () => {}) {
  // Gathers the languages whose change has finished, in that order.
  const spoken: LanguageCode[] = []
  const preferences = createPreferences({
    store: {
      getMany: async (keys) => keys.map((key) => texts.get(key) ?? null),
      set: async (key, text) => void texts.set(key, text),
    },
    systemTheme: 'dark',
    systemLanguage: 'de',
    async changeLanguage(code) {
      await load(code)
      spoken.push(code)
    },
    clearLinkPreviews: () => {},
  })
  return { ...preferences, spoken }
}

test('what somebody chose is there after a restart', async () => {
  const disk = new Map<string, string>()
  const first = start(disk)
  await first.restore()
  expect(first.store.getState()).toEqual({ theme: 'dark', language: 'de', linkPreviews: true, ready: true })

  await first.setTheme('light')
  await first.setLanguage('tr')
  await first.setLinkPreviews(false)

  const second = start(disk)
  await second.restore()
  expect(second.store.getState()).toEqual({
    theme: 'light',
    language: 'tr',
    linkPreviews: false,
    ready: true,
  })
  // The stored language is the only one loaded; the system's 'de' isn't loaded first.
  expect(second.spoken).toEqual(['tr'])
})

test('a language that loads slowly does not undo a later choice', async () => {
  const disk = new Map<string, string>()
  const slow = Promise.withResolvers<void>()
  // Only 'de' waits, so the later 'tr' overtakes it.
  const { store, setLanguage } = start(disk, async (code) => (code === 'de' ? slow.promise : undefined))
  const first = setLanguage('de')
  await setLanguage('tr')
  // 'de' now finishes with turn 1 while the counter stands at 2, so it writes neither to the store
  // nor to the disk.
  slow.resolve()
  await first
  expect([store.getState().language, ...disk.values()]).toEqual(['tr', 'tr'])
})

test('stored texts that mean nothing are as good as none', async () => {
  const { store, restore } = start(
    new Map([
      ['ruvo.preferences.theme.v1', 'system'],
      ['ruvo.preferences.language.v1', 'zh'],
      ['ruvo.preferences.link-previews.v1', 'nein'],
    ]),
  )
  // Link previews are off only for the exact text 'false', so 'nein' leaves them on.
  await restore()
  expect(store.getState()).toEqual({ theme: 'dark', language: 'de', linkPreviews: true, ready: true })
})
