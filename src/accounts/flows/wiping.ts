import type { Foundation } from '../../messaging/foundation.ts'
import { storageKeys } from '../../page/storage/keys.ts'
import type { TextStore } from '../../service/surroundings.ts'
import type { KeyBackup, KeyOwners } from '../keyBackup/index.ts'
import { items } from '../storedItems.ts'

export type Wipe = (userId: string) => Promise<void>

/** Takes everything secret of one person off this computer. */
export function createWipe({
  foundation: { identity, device, keys, caches },
  backup,
  owners,
  secure,
  keyValue,
}: {
  foundation: Foundation
  backup: KeyBackup
  owners: KeyOwners
  secure: TextStore
  keyValue: TextStore
}): Wipe {
  /** Keys of other people who sign in on this computer stay; one that nobody is known to need goes too. */
  async function wipeKeys(userId: string) {
    const [others, stored] = [await owners.remove(userId), await keys.listStoredConversationKeyIds()]
    await keys.clearStoredConversationKeys([...stored].filter((id) => !others.has(id)))
  }

  return async function wipe(userId) {
    await Promise.allSettled([
      wipeKeys(userId),
      identity.clearDeviceIdentity(),
      backup.forget(userId),
      secure.remove(items.isProtected(userId)),
      secure.remove(items.isLinked(userId)),
      secure.remove(items.phoneRequest(userId)),
      keyValue.remove(storageKeys.aiWorkspace(userId)),
      keyValue.remove(storageKeys.aiWorkspaceUnreadable(userId)),
      caches.clearLocalCache(userId),
    ])
    // Last: cut short before, the next start finds this computer signed out and wipes again.
    await device.clearLocalDeviceId(userId).catch(() => {})
  }
}
