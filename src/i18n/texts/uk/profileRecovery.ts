/*
 * Ukrainian texts for signing in with a password, adding or changing that password, signing out
 * and deleting a profile. They tell the user what survives each step, so their wording has to
 * match what the app really does.
 */
import type { Texts } from '../measure.ts'

/**
 * Signing out and deleting each have a second hint for a temporary profile, one without a
 * password. With a password, signing out leaves the profile recoverable and the local keys on the
 * device; a temporary one can't be restored. Deleting is final in both cases and also removes
 * personal chats for the other participants. loginFailed names login and password together, so it
 * doesn't tell which was wrong.
 */
export const profileRecovery: Texts['profileRecovery'] = {
  loginTab: 'Увійти',
  loginFailed: 'Не вдалося увійти. Перевірте логін і пароль.',
  protectTitle: 'Вхід за паролем',
  protectHint:
    'Пароль зашифрує локальні ключі. Після виходу або перевстановлення можна буде увійти та відновити листування.',
  protectedTitle: 'Вхід за паролем увімкнено',
  protectedHint: 'Після виходу з пристрою профіль можна повернути за логіном і паролем.',
  changePasswordAction: 'Змінити пароль',
  changePasswordTitle: 'Змінити пароль',
  changePasswordHint: 'Новий пароль замінить старий і заново збереже ключі листування. Чати залишаться.',
  changePasswordSubmit: 'Зберегти новий пароль',
  changePasswordBusy: 'Змінюємо пароль і зберігаємо ключі листування...',
  passwordSavedTitle: 'Пароль збережено',
  protectAction: 'Додати пароль',
  password: 'Пароль',
  repeatPassword: 'Повторіть пароль',
  passwordMismatch: 'Паролі не збігаються',
  protectSubmit: 'Зберегти пароль',
  protectBusy: 'Зберігаємо ключі листування. Це може тривати кілька секунд...',
  protectFailedTitle: 'Не вдалося додати пароль',
  signOutTitle: 'Вийти з Talvek?',
  signOutHint:
    'Профіль залишиться доступним для входу. Локальні ключі залишаться на цьому пристрої для швидкого відновлення.',
  signOutTemporaryHint: 'Після виходу тимчасовий профіль без пароля неможливо відновити.',
  signOutConfirm: 'Вийти',
  signOutFailedTitle: 'Не вдалося вийти',
  deleteDeviceAction: 'Видалити все з пристрою',
  deleteDeviceTitle: 'Видалити все з цього пристрою?',
  deleteDeviceHint:
    'Буде видалено локальні ключі, кеш файлів, серверний профіль, резервну копію ключів і листування цього профілю. Особисті чати зникнуть в усіх учасників. Відновити профіль за паролем уже не вийде.',
  deleteDeviceTemporaryHint:
    'Буде видалено тимчасовий профіль на сервері, повідомлення, локальні ключі та кеш файлів. Особисті чати зникнуть в усіх учасників. Відновити профіль не вийде.',
  deleteDeviceConfirm: 'Видалити все',
  deleteDeviceFailedTitle: 'Не вдалося видалити дані',
  newProfileTitle: 'Додати пароль?',
  newProfileHint:
    'Новий профіль поки тимчасовий. Додайте пароль, щоб потім вийти та відновити листування за логіном.',
  newProfileAction: 'Додати пароль',
  newProfileLater: 'Пізніше',
}
