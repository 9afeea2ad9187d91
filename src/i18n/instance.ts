import { deviceLanguage, type LanguageCode } from './languages.ts'
import { languages, type TextKey } from './texts/index.ts'
import { createTranslator } from './translator.ts'

/** Every text of the interface, in the language of the moment. Components read it through `useTranslation`. */
export const i18n = createTranslator<LanguageCode, TextKey>({
  language: deviceLanguage(),
  fallback: 'ru',
  isWhole: () => true, // the compiler holds each language against Russian
  loadTexts: (code) => languages[code](),
})
