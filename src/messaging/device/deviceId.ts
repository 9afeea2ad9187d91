import type { TextStore } from '../../service/surroundings.ts'

const idKey = (userId: string) => `ruvo.device.id.v1.${userId}`

/** The id under which this computer is known to each account that signs in on it. */
export function createDeviceIds({ secure }: { secure: TextStore }) {
  // Several callers find no id at a first sign-in; they must all get the same new one.
  const creating = new Map<string, Promise<string>>()

  async function readOrCreate(userId: string) {
    const stored = await secure.get(idKey(userId))
    if (stored) return stored
    const id = crypto.randomUUID()
    await secure.set(idKey(userId), id)
    return id
  }

  return {
    async getOrCreateDeviceId(userId: string): Promise<string> {
      let pending = creating.get(userId)
      if (!pending) {
        pending = readOrCreate(userId).finally(() => creating.delete(userId))
        creating.set(userId, pending)
      }
      return pending
    },
    getLocalDeviceId: (userId: string) => secure.get(idKey(userId)),
    clearLocalDeviceId: (userId: string) => secure.remove(idKey(userId)),
    /** A device link was approved for an id that the new computer had already chosen. */
    setTransferredDeviceId: (userId: string, deviceId: string) => secure.set(idKey(userId), deviceId),
  }
}
