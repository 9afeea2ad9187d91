import { Refusal } from './function.ts'

export type Vault = {
  /** The secret as text that the database may keep. */
  seal(secret: string): Promise<string>
  open(sealed: string): Promise<string>
}

const NONCE_BYTES = 12
const PURPOSE = 'talvek vault 1'

/** Keeps small secrets: whoever reads the database alone learns nothing. `key`: `TALVEK_VAULT_KEY`, any long text. */
export function createVault(key: string | undefined): Vault {
  let imported: Promise<CryptoKey> | undefined
  const secretKey = () => (imported ??= derive(key))

  return {
    async seal(secret) {
      const iv = crypto.getRandomValues(new Uint8Array(NONCE_BYTES))
      const bytes = new TextEncoder().encode(secret)
      const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await secretKey(), bytes)
      return btoa([...iv, ...new Uint8Array(sealed)].map((byte) => String.fromCharCode(byte)).join(''))
    },
    async open(sealed) {
      const bytes = Uint8Array.from(atob(sealed), (character) => character.charCodeAt(0))
      const iv = bytes.subarray(0, NONCE_BYTES)
      const opened = await crypto.subtle.decrypt(
        { name: 'AES-GCM', iv },
        await secretKey(),
        bytes.subarray(NONCE_BYTES),
      )
      return new TextDecoder().decode(opened)
    },
  }
}

async function derive(key: string | undefined) {
  if (!key)
    throw new Refusal(503, 'Сервис ещё не настроен для хранения секретов.', 'SERVER_SECRET_NOT_CONFIGURED')
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(`${PURPOSE}\n${key}`))
  return crypto.subtle.importKey('raw', hash, 'AES-GCM', false, ['encrypt', 'decrypt'])
}
