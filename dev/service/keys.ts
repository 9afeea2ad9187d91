import { randomBytes } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

export type Keys = {
  /** Named by every page: opens nothing by itself. */
  publicKey: string
  /** Lets functions administer accounts: never leaves this machine. */
  serviceKey: string
  /** Signs sessions and media addresses. */
  secret: string
  /** Seals what the service keeps for people: passwords of servers, room texts. Never changes. */
  vaultKey: string
}

/** Made at the first start and kept, readable for this user only: sessions survive a restart. */
export async function readKeys(directory: string): Promise<Keys> {
  const path = join(directory, 'keys.json')
  let kept: Partial<Keys> = {}
  try {
    kept = JSON.parse(await readFile(path, 'utf8')) as Partial<Keys>
    if (kept.vaultKey) return kept as Keys
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error
  }
  const random = () => randomBytes(32).toString('base64url')
  const made = { publicKey: `public_${random()}`, serviceKey: `service_${random()}`, secret: random() }
  const keys: Keys = { ...made, vaultKey: random(), ...kept }
  await mkdir(directory, { recursive: true })
  // renamed when whole: half a file would lock everybody out
  await writeFile(`${path}.new`, JSON.stringify(keys), { mode: 0o600 })
  await rename(`${path}.new`, path)
  return keys
}
