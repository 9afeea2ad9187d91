// A language lives in its folder, one file for each section: `chat.send` is `send` in `chat.ts`. Sections that a
// language has no words for yet are taken from English in its `index.ts`.
import type { LanguageCode } from '../languages.ts'
import type { Texts } from './measure.ts'

export type { TextKey } from './measure.ts'

/** Each language is a file of its own in the built page, fetched when it is first spoken. */
export const languages: Record<LanguageCode, () => Promise<Texts>> = {
  ru: () => import('./ru/index.ts'),
  en: () => import('./en/index.ts'),
  uk: () => import('./uk/index.ts'),
  de: () => import('./de/index.ts'),
  it: () => import('./it/index.ts'),
  es: () => import('./es/index.ts'),
  fr: () => import('./fr/index.ts'),
  pl: () => import('./pl/index.ts'),
  pt: () => import('./pt/index.ts'),
  tr: () => import('./tr/index.ts'),
}
