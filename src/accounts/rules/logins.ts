/** Logins as the service keeps them. People may type an "@" in front. */
export const normalizeProfileHandle = (text: string) =>
  text.trim().replace(/^@/, '').normalize('NFC').toLowerCase()

export const isValidProfileHandle = (text: string) =>
  /^[a-zа-яёіїєґ0-9_]{3,24}$/.test(normalizeProfileHandle(text))

/** New logins are Latin only: others can be typed on one kind of keyboard alone. */
export const isNewLoginValid = (login: string) => /^[a-z0-9_]{3,24}$/i.test(login.trim())

/** The number with its plus and digits alone, or undefined when it can't be one. */
export function phoneNumber(typed: string): string | undefined {
  const number = typed.trim().replace(/[\s()-]/g, '')
  return typed.length <= 40 && /^\+[1-9]\d{7,14}$/.test(number) ? number : undefined
}

/** Free variants of a taken login are looked for among these. */
export function loginVariants(login: string, random = Math.random()): string[] {
  const base = login.toLowerCase().slice(0, 19).replace(/_+$/, '')
  const first = 100 + Math.floor(900 * random)
  return [0, 1, 2].map((step) => `${base}_${first + step}`)
}
