import { parsePhoneNumberFromString } from 'libphonenumber-js/min'
import { type Body, Refusal, text } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'

/** The number that texts are sent to. Without one, and without a gateway that may bring them, nobody confirms a phone. */
export function recipientOf({ setting }: Platform): string | undefined {
  return (setting('TALVEK_TEXTS_KEY') && setting('TALVEK_TEXTS_NUMBER')) || undefined
}

/** `+79005550142`, however it was typed. */
export function phoneIn(body: Body): string {
  const typed = text(body, 'phone').trim()
  const number = typed.length <= 40 ? parsePhoneNumberFromString(typed, { extract: false }) : undefined
  if (!number?.isValid()) throw new Refusal(400, 'invalid_phone')
  return number.number
}

/** Accounts keep their number without the plus. */
export const bare = (phone: string) => phone.replace(/^\+/, '')
