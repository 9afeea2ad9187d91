// Makes groups. The answer may get lost after the service has made one, so the key is kept before anything is asked,
// under the name that the sealed title bears: whoever finds the group finds its key.
import type { SupabaseClient } from '@supabase/supabase-js'

import { answer } from '../../service/requests.ts'
import { createConversationKey, encryptTitle, titleName } from '../crypto/index.ts'
import type { ConversationKeys } from '../keys/index.ts'
import type { EncryptedEnvelope } from '../types.ts'
import { functions, tables } from './names.ts'

type Attempt = { title: string; people: string; key: Uint8Array; sealed: EncryptedEnvelope }

export function createNewGroups({
  client,
  userId,
  keys,
}: {
  client: SupabaseClient
  userId: string
  keys: Pick<ConversationKeys, 'storeConversationKey' | 'moveConversationKey'>
}) {
  /** Failed, but its group may stand at the service: asked for once more, that one is meant. */
  let failed: Attempt | undefined

  async function find({ sealed }: Attempt): Promise<string | undefined> {
    const own = client.from(tables.conversations).select('id').eq('created_by', userId)
    const [row] = await answer<{ id: string }[]>(own.eq('title_aad', sealed.aad))
    return row?.id
  }

  async function ask(attempt: Attempt, memberIds: readonly string[]): Promise<string> {
    const { ciphertext, nonce, aad } = attempt.sealed
    const values = {
      member_ids: memberIds,
      encrypted_title: ciphertext,
      encrypted_title_nonce: nonce,
      encrypted_title_aad: aad,
    }
    try {
      return await answer<string>(client.rpc(functions.createGroup, values))
    } catch (error) {
      const id = await find(attempt).catch(() => undefined)
      if (!id) throw error
      return id
    }
  }

  function begin(title: string, people: string): Attempt {
    const key = createConversationKey()
    return { title, people, key, sealed: encryptTitle(title, key) }
  }

  return {
    async makeGroup(title: string, memberIds: readonly string[]): Promise<{ id: string; key: Uint8Array }> {
      const people = memberIds.toSorted().join()
      const again = failed?.title === title && failed.people === people ? failed : undefined
      const attempt = again ?? begin(title, people)
      const name = titleName(attempt.sealed)!
      await keys.storeConversationKey(name, attempt.key)
      failed = attempt
      const id = (again && (await find(again))) ?? (await ask(attempt, memberIds))
      failed = undefined
      await keys.moveConversationKey(name, id, userId)
      return { id, key: attempt.key }
    },
  }
}
