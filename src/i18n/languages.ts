/** The interface's languages, in the order of the picker. */
export const languageOptions = [
  { code: 'ru', flag: '🇷🇺', nativeName: 'Русский' },
  { code: 'en', flag: '🇬🇧', nativeName: 'English' },
  { code: 'uk', flag: '🇺🇦', nativeName: 'Українська' },
  { code: 'de', flag: '🇩🇪', nativeName: 'Deutsch' },
  { code: 'it', flag: '🇮🇹', nativeName: 'Italiano' },
  { code: 'es', flag: '🇪🇸', nativeName: 'Español' },
  { code: 'fr', flag: '🇫🇷', nativeName: 'Français' },
  { code: 'pl', flag: '🇵🇱', nativeName: 'Polski' },
  { code: 'pt', flag: '🇵🇹', nativeName: 'Português' },
  { code: 'tr', flag: '🇹🇷', nativeName: 'Türkçe' },
] as const

type LanguageOption = (typeof languageOptions)[number]
export type LanguageCode = LanguageOption['code']

export function isLanguageCode(code: unknown): code is LanguageCode {
  return languageOptions.some((option) => option.code === code)
}

/** Only the first preferred locale counts: a second one says what a person can read, not what they want. */
export function deviceLanguage(locales: readonly string[] = navigator.languages): LanguageCode {
  const code = locales[0]?.split('-')[0]
  return isLanguageCode(code) ? code : 'ru'
}
