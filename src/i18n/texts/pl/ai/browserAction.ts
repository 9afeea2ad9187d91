/*
 * Polish wording for sending a meter reading through a browser agent, from checking the site to
 * the final outcome. Two confirmations stand between the user and the sending, and a person can
 * step in for a CAPTCHA or finish the whole task by hand. English strings from `browserRuntime`
 * complete the set.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * `submitted` says that the site confirmed the reading, while `uncertain` says only that the
 * button was pressed; keep that difference, or the user may believe an unconfirmed reading
 * arrived. Keys shared with `browserRuntime` would take its English value, since the spread stands
 * last.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Przekazanie stanu licznika',
  siteCheck: 'Sprawdź oficjalną stronę',
  siteWarning: 'Dane zostaną wpisane, ale bez drugiego potwierdzenia nic nie zostanie wysłane.',
  prepare: 'Sprawdź i wypełnij',
  preparing: 'Otwieranie i sprawdzanie formularza…',
  ready: 'Formularz jest wypełniony',
  readyHint: 'Sprawdź stronę i dane. Nic jeszcze nie zostało wysłane.',
  submit: 'Wyślij stan licznika',
  confirmTitle: 'Wysłać stan licznika?',
  confirmMessage: 'Po potwierdzeniu agent naciśnie ostatni przycisk.',
  humanRequired: 'Potrzebna pomoc człowieka',
  humanHint:
    'Otwórz stronę i ręcznie ukończ CAPTCHA, logowanie lub kod weryfikacyjny. Potem wybierz Done i wróć do Talvek. Nie wysyłaj stanu licznika: zrobi to agent.',
  openSite: 'Otwórz stronę',
  submitted: 'Stan licznika został wysłany, a strona to potwierdziła.',
  uncertain: 'Przycisk został naciśnięty, ale strona nie pokazała jednoznacznego potwierdzenia.',
  error: 'Nie udało się wykonać działania w przeglądarce',
  help: 'Pomóż: rozwiąż CAPTCHA',
  continueAfterHuman: 'Sprawdź i kontynuuj',
  manualReview: 'Dokończ na oficjalnej stronie',
  manualReviewHint:
    'Weryfikacja jest otwarta w przeglądarce. Dokończ tam wpisywanie i wysyłanie, a potem wróć do Talvek.',
  openAgain: 'Otwórz ponownie wspólną sesję',
  manualDone: 'Stan licznika już wysłany',
  manualCompleted: 'Ukończono ręcznie',
  manualCompletedMessage:
    'Użytkownik potwierdził, że stan licznika został wysłany ręcznie na oficjalnej stronie.',
  ...browserRuntime, // not translated yet
}
