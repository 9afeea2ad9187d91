/*
 * Italian wording for the welcome step, mostly errors met while checking a handle, creating a
 * profile or signing in.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * `errorInvalidHandle` and `errorOccupiedHandle` come from `entry`, which keeps both places worded
 * alike.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Crittografia end-to-end',
  localMode: 'Modalità locale: Supabase non è connesso',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Impossibile verificare il nome utente. Controlla la connessione e riprova.',
  errorCreateProfile: 'Impossibile creare il profilo. Controlla la connessione e riprova.',
  errorProfilePending: 'Il profilo è ancora in fase di creazione. Riprova tra un secondo.',
  errorGeneric: 'Accesso non riuscito. Riprova.',
}
