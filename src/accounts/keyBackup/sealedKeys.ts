import {
  decryptBytes,
  encryptBytes,
  fromBase64,
  fromUtf8,
  ready,
  toUtf8,
} from '../../messaging/crypto/index.ts'
import { SALT_BYTES, type BackupKey } from './passwordKeys.ts'

const FORMAT = { version: 1, algorithm: 'XChaCha20-Poly1305', kdf: 'PBKDF2-HMAC-SHA256' } as const
/** Older backups have as many; new ones have more. */
const FEWEST_ITERATIONS = 100_000

/** The backup as the service keeps it; byte fields are base64. */
export type BackupRow = {
  version: number
  algorithm: string
  kdf: string
  kdf_iterations: number
  salt: string
  ciphertext: string
  nonce: string
  aad: string
}

/** What a backup holds; keys are base64. */
export type ProfileKeys = {
  identity: { privateKey: string; publicKey: string }
  /** By conversation. */
  conversations: Map<string, string>
}

type Payload = {
  version: 1
  userId: string
  createdAt: string
  identity: ProfileKeys['identity']
  conversations: { id: string; key: string }[]
}

/**
 * The service chooses what it answers. With the salt of the sign-in secret, which it is told, it could make the key
 * of a backup of its own.
 */
export const isSupported = (row: BackupRow) =>
  row.version === FORMAT.version &&
  row.algorithm === FORMAT.algorithm &&
  row.kdf === FORMAT.kdf &&
  row.kdf_iterations >= FEWEST_ITERATIONS &&
  atob(row.salt).length === SALT_BYTES

export async function sealKeys(
  userId: string,
  { identity, conversations }: ProfileKeys,
  { key, salt, iterations }: BackupKey,
  createdAt: string,
): Promise<BackupRow> {
  await ready()
  const payload: Payload = {
    version: 1,
    userId,
    createdAt,
    identity,
    conversations: [...conversations]
      .map(([id, conversationKey]) => ({ id, key: conversationKey }))
      .toSorted((a, b) => a.id.localeCompare(b.id)),
  }
  const { ciphertext, nonce, aad } = encryptBytes(toUtf8(JSON.stringify(payload)), fromBase64(key), userId)
  return { ...FORMAT, kdf_iterations: iterations, salt, ciphertext, nonce, aad }
}

/** Undefined when the key doesn't fit or the backup is another person's. */
export async function openKeys(
  userId: string,
  row: BackupRow,
  key: string,
): Promise<ProfileKeys | undefined> {
  await ready()
  try {
    const { ciphertext, nonce, aad } = row
    const envelope = { algorithm: FORMAT.algorithm, version: FORMAT.version, ciphertext, nonce, aad }
    const payload = JSON.parse(fromUtf8(decryptBytes(envelope, fromBase64(key), userId))) as Payload
    if (payload.version !== 1 || payload.userId !== userId || !payload.identity.privateKey) return undefined
    return {
      identity: payload.identity,
      conversations: new Map(payload.conversations.map((entry) => [entry.id, entry.key])),
    }
  } catch {
    return undefined
  }
}
