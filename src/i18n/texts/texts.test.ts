/*
 * Checks the texts of each language in languageOptions for gaps, damaged placeholders, wrong
 * plural forms and foreign letters. Each test loads the general and the AI texts of its language
 * and flattens them into one map from dotted key to text. Russian sets which keys must exist,
 * while English sets which placeholders and names a text must hold.
 */
import { describe, expect, test } from 'vitest'
import { languageOptions, type LanguageCode } from '../languages.ts'
import type { TextTree } from '../translator.ts'
import { aiLanguages, languages } from './index.ts'

/**
 * Nested objects become dotted paths: { a: { b: 'x' } } gives ['a.b', 'x']. An undefined text
 * turns into '', which the blank check below then reports.
 */
const flatten = (tree: TextTree, path = ''): [string, string][] =>
  Object.entries(tree).flatMap(([key, text]) =>
    typeof text === 'object' ? flatten(text, `${path}${key}.`) : [[path + key, text ?? '']],
  )
/**
 * If both trees hold the same key, the AI text replaces the general one in the map.
 */
const read = async (code: LanguageCode) =>
  new Map([...flatten(await languages[code]()), ...flatten(await aiLanguages[code]())])

/**
 * Only an ending is cut: roomCount_few becomes roomCount.
 */
const withoutForm = (key: string) => key.replace(/_(one|few|many|other)$/, '')
/**
 * Sorted, because word order differs between languages. Repeats are kept, so dropping one of two
 * mentions is noticed. '{{page}} / {{count}}' gives ['{{count}}', '{{page}}'].
 */
const fixedParts = (text = '') => text.match(/\{\{.*?\}\}|\n|Talvek|Supabase/g)?.toSorted() ?? []

/** Here some languages say something else, not the same in other words. */
const toldDifferently = new Set([
  'phoneAuth.contactsTitle',
  'aiRoom.orchestrator',
  'aiPlatform.connections.oauthGithubSteps',
  'aiPlatform.connections.oauthSupabaseSteps',
  'aiPlatform.connections.errors.oauthNotConfigured',
])

/**
 * Both are loaded before the tests are declared, so a failure to load either one fails the whole
 * run of these tests.
 */
const russian = await read('ru')
const english = await read('en')

describe.each(languageOptions.map((option) => option.code))('%s', (code) => {
  test('has every text, and no text that nobody reads', async () => {
    const texts = await read(code)
    // Plural endings are cut and doubles merged, so four Ukrainian forms match a language with
    // two.
    const keys = (of: Map<string, string>) => [...new Set([...of.keys()].map(withoutForm))].toSorted()
    expect(keys(texts)).toEqual(keys(russian))
    // Lists blank texts and those with spaces at either end; the failure shows key and text.
    expect([...texts].filter(([, text]) => !text.trim() || text !== text.trim())).toEqual([])
  })

  test('keeps placeholders, line breaks and names', async () => {
    for (const [key, text] of await read(code)) {
      // A form that English lacks, such as _few, is measured against the English _other.
      const model = english.get(key) ?? english.get(`${withoutForm(key)}_other`)
      if (toldDifferently.has(key)) continue
      // A soft check lets the loop go on, so one run reports every mismatch by key.
      expect.soft(fixedParts(text), key).toEqual(fixedParts(model))
    }
  })

  test('has the plural forms that its numbers need', async () => {
    const texts = await read(code)
    const plural = new Intl.PluralRules(code)
    // Collects the forms used by the counts 0 to 199. In Ukrainian these are one, few and many;
    // other serves fractions, which is why it is demanded separately below.
    const needed = new Set(Array.from({ length: 200 }, (_, count) => plural.select(count)))
    // A key counts as plural when it exists only with endings, never bare.
    for (const key of [...texts.keys()].map(withoutForm).filter((each) => !texts.has(each))) {
      const forms = ['one', 'few', 'many', 'other'].filter((form) => texts.has(`${key}_${form}`))
      expect(forms, key).toEqual(expect.arrayContaining([...needed, 'other']))
      // The reverse check: a form the language never selects, such as _few in English, is refused.
      expect(plural.resolvedOptions().pluralCategories, key).toEqual(expect.arrayContaining(forms))
    }
  })

  test('uses its own letters', async () => {
    // Russian and Ukrainian each refuse letters found only in the other; the remaining languages
    // refuse all Cyrillic.
    const foreign = { ru: /[іїєґ]/i, uk: /[ыэъё]/i }[code as string] ?? /\p{Script=Cyrillic}/u
    expect([...(await read(code))].filter(([, text]) => foreign.test(text))).toEqual([])
  })
})
