/*
 * Gives the German wording for submitting a meter reading through the browser, from checking the
 * site to the result, with its detours for human help and for finishing by hand. The runtime
 * messages come from the English file.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The spread stands last, so its keys win over equal names above it. A German runtimeValidating
 * must therefore follow the spread; placed before it, the English "Checking the result…" would
 * replace it. humanHint leaves "Done" in English, as the runtime messages do, so both name the
 * button alike.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Zählerstand übermitteln',
  siteCheck: 'Prüfe die offizielle Website',
  siteWarning: 'Die Daten werden eingetragen, aber ohne eine zweite Bestätigung wird nichts abgesendet.',
  prepare: 'Prüfen und ausfüllen',
  preparing: 'Formular wird geöffnet und geprüft…',
  ready: 'Das Formular ist ausgefüllt',
  readyHint: 'Prüfe die Website und die Daten. Es wurde noch nichts abgesendet.',
  submit: 'Zählerstand absenden',
  confirmTitle: 'Zählerstand absenden?',
  confirmMessage: 'Nach der Bestätigung klickt der Agent auf die letzte Schaltfläche.',
  humanRequired: 'Menschliche Hilfe erforderlich',
  humanHint:
    'Website öffnen und CAPTCHA, Anmeldung oder Bestätigungscode manuell abschließen. Danach „Done“ wählen und zu Talvek zurückkehren. Den Zählerstand nicht absenden: Das übernimmt der Agent.',
  openSite: 'Website öffnen',
  submitted: 'Der Zählerstand wurde übermittelt und von der Website bestätigt.',
  uncertain: 'Die Schaltfläche wurde angeklickt, aber die Website hat keine eindeutige Bestätigung gezeigt.',
  error: 'Die Aktion im Browser konnte nicht abgeschlossen werden',
  help: 'Helfen: CAPTCHA lösen',
  continueAfterHuman: 'Prüfen und fortfahren',
  manualReview: 'Auf der offiziellen Website abschließen',
  manualReviewHint:
    'Die Prüfung ist im Browser geöffnet. Trage dort alles ein, sende es ab und kehre dann zu Talvek zurück.',
  openAgain: 'Gemeinsame Sitzung erneut öffnen',
  manualDone: 'Ich habe den Zählerstand übermittelt',
  manualCompleted: 'Von Hand abgeschlossen',
  manualCompletedMessage:
    'Der Zählerstand wurde laut Bestätigung von Hand auf der offiziellen Website übermittelt.',
  ...browserRuntime, // not translated yet
}
