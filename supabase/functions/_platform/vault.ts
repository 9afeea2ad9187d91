import { Buffer } from 'node:buffer'
import { Refusal } from './function.ts'

type Bytes = Uint8Array<ArrayBuffer>

export type Vault = {
  /** The secret as text that the database may keep. */
  seal(secret: string): Promise<string>
  open(sealed: string): Promise<string>
  /** For the media store. */
  sealBytes(bytes: Bytes): Promise<Bytes>
  openBytes(sealed: Bytes): Promise<Bytes>
}

const NONCE_BYTES = 12
const PURPOSE = 'talvek vault 1'

/** Keeps what people trust the service with: whoever reads its database or files alone learns nothing. `key`: `TALVEK_VAULT_KEY`, any long text. */
export function createVault(key: string | undefined): Vault {
  let imported: Promise<CryptoKey> | undefined
  const secretKey = () => (imported ??= derive(key))

  const vault: Vault = {
    async sealBytes(bytes) {
      const iv = crypto.getRandomValues(new Uint8Array(NONCE_BYTES))
      const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await secretKey(), bytes)
      const whole = new Uint8Array(NONCE_BYTES + sealed.byteLength)
      whole.set(iv)
      whole.set(new Uint8Array(sealed), NONCE_BYTES)
      return whole
    },
    async openBytes(sealed) {
      const iv = sealed.subarray(0, NONCE_BYTES)
      const bytes = sealed.subarray(NONCE_BYTES)
      return new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, await secretKey(), bytes))
    },
    async seal(secret) {
      return Buffer.from(await vault.sealBytes(new TextEncoder().encode(secret))).toString('base64')
    },
    async open(sealed) {
      return new TextDecoder().decode(await vault.openBytes(new Uint8Array(Buffer.from(sealed, 'base64'))))
    },
  }
  return vault
}

async function derive(key: string | undefined) {
  if (!key)
    throw new Refusal(503, 'Сервис ещё не настроен для хранения секретов.', 'SERVER_SECRET_NOT_CONFIGURED')
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(`${PURPOSE}\n${key}`))
  return crypto.subtle.importKey('raw', hash, 'AES-GCM', false, ['encrypt', 'decrypt'])
}
