/*
 * Ukrainian wording for the welcome texts, partly its own and partly borrowed from `entry`.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * Both handle errors read their sentence from `entry`, so rewording it there changes it here too.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Наскрізне шифрування',
  localMode: 'Локальний режим: Supabase не підключено',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Не вдалося перевірити логін. Перевірте з’єднання та спробуйте ще раз.',
  errorCreateProfile: 'Не вдалося створити профіль. Перевірте з’єднання та спробуйте ще раз.',
  errorProfilePending: 'Профіль ще створюється. Спробуйте за секунду.',
  errorGeneric: 'Не вдалося увійти. Спробуйте ще раз.',
}
