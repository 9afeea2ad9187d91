// The service writes three texts of its own into each plan, in English.
type Texts = [withWhom: string, title: string, objective: string]

/**
 * These are also the patterns that incoming texts are compared with, so they have to equal what
 * the service writes, letter for letter. If one differs, that text stays English in every
 * language.
 */
const english: Texts = [
  'Execute workflow tools with',
  'Talvek Brain verification',
  'Verify every completion claim against immutable evidence.',
]

/**
 * Keyed by the bare language in lower case, each entry in the order of `Texts`. A language without
 * an entry falls back to English.
 */
const texts: Partial<Record<string, Texts>> = {
  ru: [
    'Выполнить шаги плана с',
    'Проверка Talvek Brain',
    'Проверить подтверждающие данные для каждого заявленного результата.',
  ],
  uk: [
    'Виконати кроки плану з',
    'Перевірка Talvek Brain',
    'Перевірити підтверджувальні дані для кожного заявленого результату.',
  ],
  de: [
    'Planschritte ausführen mit',
    'Überprüfung durch Talvek Brain',
    'Jedes gemeldete Ergebnis anhand unveränderlicher Nachweise überprüfen.',
  ],
  it: [
    'Esegui i passaggi del piano con',
    'Verifica di Talvek Brain',
    'Verifica ogni risultato dichiarato sulla base di prove immutabili.',
  ],
  es: [
    'Ejecutar los pasos del plan con',
    'Verificación de Talvek Brain',
    'Verificar cada resultado declarado mediante pruebas inalterables.',
  ],
  fr: [
    'Exécuter les étapes du plan avec',
    'Vérification par Talvek Brain',
    'Vérifier chaque résultat annoncé à partir de preuves immuables.',
  ],
  pl: [
    'Wykonaj kroki planu z',
    'Weryfikacja Talvek Brain',
    'Zweryfikuj każdy deklarowany wynik na podstawie niezmiennych dowodów.',
  ],
  pt: [
    'Executar as etapas do plano com',
    'Verificação do Talvek Brain',
    'Verificar cada resultado declarado com base em provas imutáveis.',
  ],
  tr: [
    'Plan adımlarını birlikte yürüt:',
    'Talvek Brain doğrulaması',
    'Bildirilen her sonucu değiştirilemez kanıtlarla doğrula.',
  ],
}

/** A step's text; what somebody has written stays as it is. */
export function localizedWorkflowText(locale: string, text: string): string {
  // "de-AT" and "DE_at" both become "de".
  const [withWhom, title, objective] = texts[locale.toLowerCase().split(/[-_]/)[0]] ?? english
  if (text === english[1]) return title
  if (text === english[2]) return objective
  // The space after the phrase has to be there, so "Execute workflow tools without" is left alone.
  // It isn't cut off with the phrase: in German "Execute workflow tools with Mail" becomes
  // "Planschritte ausführen mit Mail".
  return text.startsWith(`${english[0]} `) ? withWhom + text.slice(english[0].length) : text
}
