import { Refusal } from './function.ts'

/** What the account service gets in place of the password: it cuts long ones, and Cyrillic letters count double. */
export async function passwordDigest(typed: string) {
  // cut before it is tidied: to put a million accents in order takes minutes
  const password = typed.slice(0, 2_000).normalize('NFKC')
  if (password.length < 8 || password.length > 128)
    throw new Refusal(400, 'Пароль должен содержать от 8 до 128 символов')
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(`pw:v1:${password}`))
  return btoa(String.fromCharCode(...new Uint8Array(digest)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace('=', '')
}
