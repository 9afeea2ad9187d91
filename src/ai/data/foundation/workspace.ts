import { storageKeys } from '../../../page/storage/keys.ts'
import type { TextStore } from '../../../service/surroundings.ts'
import type { LocalAiWorkspace } from '../records/index.ts'
import { readDocument } from './document.ts'

/** Whoever an operation works for, from its first moment to its last. */
export type Asker = ReturnType<ReturnType<typeof createAskers>>

/** Each person's document is one text, read and written whole: changes wait for each other. */
export function createAskers({ keyValue, userId }: { keyValue: TextStore; userId: () => string | null }) {
  let earlier: Promise<unknown> = Promise.resolve()

  return function asker() {
    const id = userId()
    const key = storageKeys.aiWorkspace(id ?? 'local')

    async function apply(edit: (workspace: LocalAiWorkspace) => void) {
      const text = await keyValue.get(key)
      const { workspace, isWhole } = readDocument(text)
      edit(workspace)
      if (userId() !== id) return // signed out meanwhile: what they left on this computer may be gone already
      if (text && !isWhole) await keyValue.set(storageKeys.aiWorkspaceUnreadable(id ?? 'local'), text)
      await keyValue.set(key, JSON.stringify(workspace))
    }

    return {
      id,
      /** For what the service keeps in somebody's name, as long as they are the one who asks. */
      requireId(): string {
        if (id && userId() === id) return id
        throw new Error('Authentication is required')
      },
      /** Never fails: what can't be read shows as nothing, and stays as it is. */
      read: async (): Promise<LocalAiWorkspace> =>
        readDocument(await keyValue.get(key).catch(() => null)).workspace,
      /** Changes the document as it stands now, whatever was read before. */
      change(edit: (workspace: LocalAiWorkspace) => void): Promise<void> {
        const change = earlier.then(() => apply(edit))
        earlier = change.catch(() => {})
        return change
      },
    }
  }
}
