/*
 * Spanish welcome-screen wording, with separate errors for checking a username, creating a profile
 * and signing in.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * The invalid and occupied handle errors are read from the entry texts when the module loads, so
 * their wording is maintained there.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Cifrado de extremo a extremo',
  localMode: 'Modo local: Supabase no está conectado',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle:
    'No se ha podido comprobar el nombre de usuario. Revisa tu conexión e inténtalo de nuevo.',
  errorCreateProfile: 'No se ha podido crear el perfil. Revisa tu conexión e inténtalo de nuevo.',
  errorProfilePending: 'El perfil aún se está creando. Inténtalo dentro de un segundo.',
  errorGeneric: 'No se ha podido iniciar sesión. Inténtalo de nuevo.',
}
