/*
 * Polish words shared across screens: basic buttons, participant labels, a general error and a
 * failed disk write.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Anuluj',
  close: 'Zamknij',
  save: 'Zapisz',
  back: 'Wstecz',
  you: 'Ty',
  participant: 'Uczestnik',
  protected: 'chronione',
  error: 'Coś poszło nie tak',
  diskFailed: 'Nie udało się zapisać na dysku. Sprawdź, czy jest na nim miejsce.',
}
