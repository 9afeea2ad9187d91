/*
 * Polish wording for the welcome step: notes on encryption and local mode, then the errors of
 * handle, profile and sign-in.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * Edit the two handle errors in `entry`, since here they are only references to its strings.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Szyfrowanie end-to-end',
  localMode: 'Tryb lokalny: Supabase nie jest połączony',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle:
    'Nie udało się sprawdzić nazwy użytkownika. Sprawdź połączenie z internetem i spróbuj ponownie.',
  errorCreateProfile: 'Nie udało się utworzyć profilu. Sprawdź połączenie z internetem i spróbuj ponownie.',
  errorProfilePending: 'Profil jest jeszcze tworzony. Spróbuj za sekundę.',
  errorGeneric: 'Nie udało się zalogować. Spróbuj ponownie.',
}
