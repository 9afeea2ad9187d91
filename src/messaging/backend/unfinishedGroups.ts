import { titleName } from '../crypto/index.ts'
import type { ConversationKeys } from '../keys/index.ts'
import type { ConversationRow } from './rows.ts'

/** Finds the key of an own group whose making was cut off: see `newGroups.ts`. */
export const createKeyOfUnfinished =
  ({ userId, keys }: { userId: string; keys: Pick<ConversationKeys, 'moveConversationKey'> }) =>
  async (row: ConversationRow): Promise<Uint8Array | null> => {
    const name = row.created_by === userId && row.title_aad && titleName({ aad: row.title_aad })
    return name ? keys.moveConversationKey(name, row.id, userId) : null
  }
