// A language lives in its folder, one file for each section: `chat.send` is `send` in `chat.ts`. Sections that a
// language has no words for yet are taken from English in its `index.ts`. Its folder `ai` holds what only the AI
// platform says.
import type { LanguageCode } from '../languages.ts'
import type { AiTexts, Texts } from './measure.ts'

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

/** What the AI platform says besides, fetched only where it is switched on. */
export const aiLanguages: Record<LanguageCode, () => Promise<AiTexts>> = {
  ru: () => import('./ru/ai/index.ts'),
  en: () => import('./en/ai/index.ts'),
  uk: () => import('./uk/ai/index.ts'),
  de: () => import('./de/ai/index.ts'),
  it: () => import('./it/ai/index.ts'),
  es: () => import('./es/ai/index.ts'),
  fr: () => import('./fr/ai/index.ts'),
  pl: () => import('./pl/ai/index.ts'),
  pt: () => import('./pt/ai/index.ts'),
  tr: () => import('./tr/ai/index.ts'),
}
