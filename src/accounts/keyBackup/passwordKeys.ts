// What is made from a password. The password itself never leaves this computer: it opens the backup of all keys, so
// whoever read it at the service could read every chat.
import { fromBase64, toBase64, toUtf8 } from '../../messaging/crypto/index.ts'

const ITERATIONS = 600_000
export const SALT_BYTES = 16

/** Opens and seals a backup. The salt lets others make the same key from the password. */
export type BackupKey = { key: string; salt: string; iterations: number }

export const createBackupKey = (password: string) =>
  deriveBackupKey(password, toBase64(crypto.getRandomValues(new Uint8Array(SALT_BYTES))), ITERATIONS)

export async function deriveBackupKey(
  password: string,
  salt: string,
  iterations: number,
): Promise<BackupKey> {
  return { key: await stretch(password, fromBase64(salt), iterations), salt, iterations }
}

/**
 * What the service takes for the password. The salt is the same for everybody: whoever signs in by phone has told
 * nothing yet that could choose another.
 */
export const signInSecret = (password: string) => stretch(password, toUtf8('ruvo:sign-in'), ITERATIONS)

async function stretch(password: string, salt: Uint8Array<ArrayBuffer>, iterations: number): Promise<string> {
  const typed = toUtf8(password.normalize('NFKC'))
  const secret = await crypto.subtle.importKey('raw', typed, 'PBKDF2', false, ['deriveBits'])
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', salt, iterations }
  return toBase64(new Uint8Array(await crypto.subtle.deriveBits(derivation, secret, 256)))
}
