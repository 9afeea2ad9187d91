const LENGTH = 12

const digitsOf = (text: string) => text.replace(/[^\da-f]/gi, '').toUpperCase()

/** What counts of a text that is being typed. */
export const linkCodeDigits = (typed: string): string => digitsOf(typed).slice(0, LENGTH)

export const isCompleteLinkCode = (typed: string): boolean => digitsOf(typed).length === LENGTH

/** In groups of four: easier to read out, and to find one's place again. */
export const formatDeviceLinkCode = (code: string): string =>
  (digitsOf(code).match(/.{1,4}/g) ?? []).join(' ')

/** However it was typed. */
export function readDeviceLinkCode(typed: string): string {
  if (!isCompleteLinkCode(typed)) throw new Error('Enter the complete 12-character code')
  return digitsOf(typed)
}
