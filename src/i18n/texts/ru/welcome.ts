/*
 * Russian texts for entering the app and for what can fail there.
 */
import { entry } from './entry.ts'

/**
 * Both handle errors borrow their wording from entry.ts, so editing it there changes it here as
 * well.
 */
export const welcome = {
  encryption: 'Сквозное шифрование',
  localMode: 'Локальный режим: Supabase не подключён',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Не удалось проверить идентификатор. Проверьте соединение и попробуйте ещё раз.',
  errorCreateProfile: 'Не удалось создать профиль. Проверьте соединение и попробуйте ещё раз.',
  errorProfilePending: 'Профиль ещё создаётся. Повторите через секунду.',
  errorGeneric: 'Не удалось войти. Попробуйте ещё раз.',
}
