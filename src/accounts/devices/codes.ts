const LENGTH = 12

const digitsOf = (text: string) => text.replace(/[^\da-f]/gi, '').toUpperCase()

/** In groups of four: easier to read out, and to find one's place again. */
export const formatDeviceLinkCode = (code: string): string =>
  (digitsOf(code).match(/.{1,4}/g) ?? []).join(' ')

/** However it was typed. */
export function readDeviceLinkCode(typed: string): string {
  const code = digitsOf(typed)
  if (code.length !== LENGTH) throw new Error('Enter the complete 12-character code')
  return code
}
