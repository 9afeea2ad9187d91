/*
 * Turkish texts for entering the app and for what can fail there.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * The invalid and occupied handle errors are taken from entry.ts, so they can't drift from the
 * wording used there.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Uçtan uca şifreleme',
  localMode: 'Yerel mod: Supabase bağlı değil',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Kullanıcı adı kontrol edilemedi. Bağlantınızı kontrol edip tekrar deneyin.',
  errorCreateProfile: 'Profil oluşturulamadı. Bağlantınızı kontrol edip tekrar deneyin.',
  errorProfilePending: 'Profiliniz hâlâ oluşturuluyor. Bir saniye sonra tekrar deneyin.',
  errorGeneric: 'Giriş yapılamadı. Tekrar deneyin.',
}
