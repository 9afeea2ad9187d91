/*
 * Gives short German texts of general use, such as buttons and plain errors.
 */
import type { Texts } from '../measure.ts'

/**
 * diskFailed concerns local storage, not the connection.
 */
export const common: Texts['common'] = {
  cancel: 'Abbrechen',
  close: 'Schließen',
  save: 'Speichern',
  back: 'Zurück',
  you: 'Du',
  participant: 'Mitglied',
  protected: 'geschützt',
  error: 'Das hat nicht geklappt',
  diskFailed: 'Auf die Festplatte konnte nicht geschrieben werden. Prüfe, ob dort noch Platz ist.',
}
