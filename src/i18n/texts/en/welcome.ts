/*
 * English welcome-screen wording, with separate errors for checking an identifier, creating a
 * profile and signing in.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * The two handle errors reuse strings from entry, so editing them there changes them here too.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'End-to-end encryption',
  localMode: 'Local mode: Supabase is not connected',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Could not check the identifier. Check your connection and try again.',
  errorCreateProfile: 'Could not create the profile. Check your connection and try again.',
  errorProfilePending: 'The profile is still being created. Try again in a second.',
  errorGeneric: 'Could not sign in. Try again.',
}
