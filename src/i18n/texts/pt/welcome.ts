/*
 * Portuguese texts for entering the app and for what can fail there.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * Two handle errors take their wording from entry.ts, so a change there shows here too. The
 * pending text asks for a retry after a second.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Encriptação ponto a ponto',
  localMode: 'Modo local: o Supabase não está ligado',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Não foi possível verificar o nome de utilizador. Verifique a ligação e tente novamente.',
  errorCreateProfile: 'Não foi possível criar o perfil. Verifique a ligação e tente novamente.',
  errorProfilePending: 'O perfil ainda está a ser criado. Tente daqui a um segundo.',
  errorGeneric: 'Não foi possível entrar. Tente novamente.',
}
