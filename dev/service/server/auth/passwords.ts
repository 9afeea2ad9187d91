/*
 * Hashes passwords with scrypt into `scrypt$salt$digest` and checks them by deriving again with
 * the stored salt.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const derive = promisify(scrypt) as (password: string, salt: string, length: number) => Promise<Buffer>

export async function hashPassword(password: string) {
  const salt = randomBytes(16).toString('base64url')
  return `scrypt$${salt}$${(await derive(password, salt, 32)).toString('base64url')}`
}

// a user who isn't there costs the same time as a wrong password
const nobody = `scrypt$${'a'.repeat(22)}$${Buffer.alloc(32).toString('base64url')}`

export async function passwordFits(password: string, hash: string | null | undefined) {
  // Base64url contains no `$`, so the split gives three parts. The digest must decode to 32 bytes,
  // because `timingSafeEqual` throws on unequal lengths.
  const [, salt, digest] = (hash || nobody).split('$')
  return timingSafeEqual(await derive(password, salt, 32), Buffer.from(digest, 'base64url'))
}
