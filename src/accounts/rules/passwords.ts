/**
 * Measures passwords in UTF-16 units after NFKC, for the shortage shown while typing and the final
 * check alike: 8 to 128 pass.
 */
const SHORTEST = 8
export const LONGEST_PASSWORD = 128

const length = (password: string) => password.normalize('NFKC').length

/** How many characters a new password still lacks. */
export const passwordShortage = (password: string) => Math.max(0, SHORTEST - length(password))

export function validateProfilePassword(password: string) {
  if (passwordShortage(password)) throw new Error('Пароль должен быть не короче 8 символов')
  if (length(password) > LONGEST_PASSWORD) throw new Error('Пароль слишком длинный')
}
