/*
 * Turns what somebody typed into a phone number, a handle or a new login, or throws an
 * AuthFlowError with the text to show. Nothing here asks the service.
 */
import { AuthFlowError } from '../failures.ts'
import { isNewLoginValid, isValidProfileHandle, normalizeProfileHandle, phoneNumber } from '../rules/index.ts'

/** Who wants to come in: by phone when it begins with a plus, else by login. */
export type Identifier = { phone?: string; handle?: string }

export function readIdentifier(typed: string): Identifier {
  // Blanks before the plus don't count. After a plus, an unreadable number throws and is not tried
  // as a handle.
  if (!typed.trim().startsWith('+')) return { handle: readHandle(typed) }
  const phone = phoneNumber(typed)
  if (!phone) throw new AuthFlowError('phoneAuth.errors.invalid_phone')
  return { phone }
}

export function readHandle(typed: string): string {
  if (!isValidProfileHandle(typed)) throw new AuthFlowError('welcome.errorInvalidHandle')
  return normalizeProfileHandle(typed)
}

export function readNewLogin(typed: string): string {
  if (!isNewLoginValid(typed)) throw new AuthFlowError('entry.loginHelper')
  return typed.trim().toLowerCase()
}
