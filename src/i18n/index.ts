import { i18n } from './instance.ts'
import type { LanguageCode } from './languages.ts'
import { aiLanguages } from './texts/index.ts'

export { i18n }
export { useTranslation } from './useTranslation.ts'
export { deviceLanguage, isLanguageCode, languageOptions } from './languages.ts'
export type { LanguageCode } from './languages.ts'
export type { TextKey } from './texts/index.ts'

/** The type of `t`, for those who are handed it. */
export type Translate = typeof i18n.t
/** A language and its `t`, as `useTranslation` gives them. */
export type Voice = typeof i18n.voice

/** To be awaited before the first draw: until then there are no texts. */
export const loadLanguage = (code: LanguageCode = i18n.language) => i18n.loadLanguage(code)

const readAiTexts = (code: LanguageCode) => aiLanguages[code]()

/** To be awaited before anything of the AI platform is drawn. A change of language brings these texts along. */
export const loadAiTexts = () => i18n.addTexts(readAiTexts)
