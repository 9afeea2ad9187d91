/*
 * Gives the German wording of the welcome screen and its sign-up errors.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * Two handle errors are taken from entry, so a change there shows here too. The remaining errors
 * have their own wording.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Ende-zu-Ende-Verschlüsselung',
  localMode: 'Lokaler Modus: Supabase ist nicht verbunden',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle:
    'Der Benutzername konnte nicht geprüft werden. Prüfe deine Verbindung und versuche es erneut.',
  errorCreateProfile:
    'Das Profil konnte nicht erstellt werden. Prüfe deine Verbindung und versuche es erneut.',
  errorProfilePending: 'Dein Profil wird noch erstellt. Versuche es gleich noch einmal.',
  errorGeneric: 'Anmeldung fehlgeschlagen. Versuche es erneut.',
}
