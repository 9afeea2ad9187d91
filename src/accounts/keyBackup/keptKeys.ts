import type { TextStore } from '../../service/surroundings.ts'
import { items } from '../storedItems.ts'
import type { BackupKey } from './passwordKeys.ts'

/** A password whose backup is yet to be written, and the keys of those before it, which may still open the old one. */
export type NextKey = BackupKey & { earlier: string[] }

/** With what the service takes for the password. */
type TriedPassword = { key: BackupKey; handle: string; secret: string }

/** What opens and seals the backup on this computer without asking for the password. */
export function createKeptKeys({ secure }: { secure: TextStore }) {
  async function read<T>(name: string): Promise<T | undefined> {
    const text = await secure.get(name)
    return text ? (JSON.parse(text) as T) : undefined
  }

  async function of(userId: string) {
    const [kept, next] = await Promise.all([
      secure.get(items.backupKey(userId)),
      read<NextKey>(items.nextBackupKey(userId)),
    ])
    return { kept, next }
  }

  return {
    of,

    tried: (userId: string) => read<TriedPassword>(items.triedPassword(userId)),
    setTried: (userId: string, tried: TriedPassword) =>
      secure.set(items.triedPassword(userId), JSON.stringify(tried)),
    forgetTried: (userId: string) => secure.remove(items.triedPassword(userId)),

    async setNext(userId: string, key: BackupKey) {
      const { next } = await of(userId)
      const value: NextKey = { ...key, earlier: next ? [next.key, ...next.earlier] : [] }
      await secure.set(items.nextBackupKey(userId), JSON.stringify(value))
      await secure.remove(items.triedPassword(userId))
    },

    /** The backup lies under this one. */
    async set(userId: string, key: string) {
      await secure.set(items.backupKey(userId), key)
      await secure.remove(items.nextBackupKey(userId))
    },

    async forget(userId: string) {
      const all = [items.backupKey, items.nextBackupKey, items.triedPassword]
      await Promise.all(all.map((item) => secure.remove(item(userId))))
    },
  }
}
