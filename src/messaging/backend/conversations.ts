// Creates and changes conversations at the service. Titles and keys leave this computer only sealed.
import type { SupabaseClient } from '@supabase/supabase-js'

import { answer } from '../../service/requests.ts'
import type { ThisDevice } from '../device/index.ts'
import type { ConversationKeys } from '../keys/index.ts'
import type {
  AiPermissions,
  ConversationAiRoom,
  EncryptedEnvelope,
  GroupRole,
  NotificationSound,
  Profile,
} from '../types.ts'
import { functions, tables } from './names.ts'
import { createNewGroups } from './newGroups.ts'
import type { ConversationRow, ProfileRow } from './rows.ts'

export type ConversationWrites = ReturnType<typeof createConversationWrites>

const NOT_REGISTERED = 'Устройство не зарегистрировано'
export const NO_GROUP_KEY = 'Ключ группы пока недоступен на этом устройстве'

/**
 * Wherever a key is to be handed out, this device is registered first. Creating a group or adding
 * a person then reports in `missingKeys` how many people can't read yet, instead of failing on it.
 */
export function createConversationWrites({
  client,
  userId,
  device,
  keys,
  avatarUrls,
}: {
  client: SupabaseClient
  userId: string
  device: Pick<ThisDevice, 'ensureDeviceRegistered'>
  keys: ConversationKeys
  avatarUrls: (paths: (string | null)[]) => Promise<ReadonlyMap<string, string>>
}) {
  // The result type is void unless a caller names one, for functions whose answer nobody reads.
  const call = <T = void>(name: string, parameters: object) => answer<T>(client.rpc(name, parameters))

  const newGroups = createNewGroups({ client, userId, keys })

  // Turns a refused registration into an error, so that the callers stop before they change
  // anything at the service.
  async function registerDevice() {
    if (!(await device.ensureDeviceRegistered(userId))) throw new Error(NOT_REGISTERED)
  }

  /**
   * Hands a key to everybody's devices, one's own included, and counts the people who can't read yet. A failure
   * doesn't undo the chat: what is missing is wrapped by the key repair later.
   */
  async function handOut(conversationId: string, key: Uint8Array, people: readonly string[]) {
    // One's own devices get the key too, but don't count below unless `people` names their owner.
    // When the whole call fails there are no receipts.
    const receipts = await keys
      .giveConversationKey(conversationId, key, userId, [userId, ...people])
      .catch(() => null)
    // With three people and stored keys for two of them the result is 1; without receipts it is 3.
    return people.filter((person) => !receipts?.get(person)?.stored).length
  }

  return {
    async searchProfiles(query: string): Promise<Profile[]> {
      const trimmed = query.trim().toLowerCase()
      const needle = trimmed.replace(/^@/, '')
      if (needle.length < 2 || needle.length > 80) return []
      const rows = await call<ProfileRow[]>(functions.searchProfiles, { handle_query: trimmed })
      const urls = await avatarUrls(rows.map((row) => row.avatar_path))
      return rows.map(({ id, handle, display_name, avatar_path }) => ({
        id,
        handle,
        displayName: display_name,
        avatarUrl: urls.get(avatar_path ?? ''),
      }))
    },

    async createEncryptedGroup(title: string, memberIds: readonly string[]) {
      await registerDevice()
      const { id, key } = await newGroups.makeGroup(title, memberIds)
      // `handOut` swallows failed deliveries, so the id of a group that exists already reaches the
      // caller.
      return { id, missingKeys: await handOut(id, key, memberIds) }
    },

    async createEncryptedDirect(personId: string) {
      await registerDevice()
      return keys.openDirectChat(personId, userId)
    },

    async addEncryptedGroupMember(conversationId: string, personId: string) {
      // Comes before anything is changed. Without the key on this device, the new member would
      // join with nothing to be handed.
      const key = await keys.resolveConversationKey(conversationId, userId)
      if (!key) throw new Error(NO_GROUP_KEY)
      await registerDevice()
      await call(functions.addGroupMember, {
        target_conversation_id: conversationId,
        target_user_id: personId,
      })
      // Others have the key already, so just the new person's devices and one's own are served.
      return { missingKeys: await handOut(conversationId, key, [personId]) }
    },

    removeEncryptedGroupMember: (conversationId: string, personId: string) =>
      call(functions.removeGroupMember, { target_conversation_id: conversationId, target_user_id: personId }),

    setEncryptedGroupMemberRole: (conversationId: string, personId: string, role: GroupRole) =>
      call(functions.setGroupMemberRole, {
        target_conversation_id: conversationId,
        target_user_id: personId,
        target_role: role,
      }),

    setEncryptedGroupMemberAiPermissions: (conversationId: string, personId: string, rights: AiPermissions) =>
      call(functions.setGroupMemberAiPermissions, {
        target_conversation_id: conversationId,
        target_user_id: personId,
        allow_ai_agents: rights.canManageAiAgents,
        allow_ai_project: rights.canManageAiProject,
      }),

    async markConversationAsAiRoom(conversationId: string): Promise<ConversationAiRoom> {
      // The row and the answer are both made from this one object; nothing is read back.
      const room = { provider: 'auto', teamMode: 'auto', allowWeb: true, allowImages: true }
      await answer(
        client.from(tables.aiRooms).upsert(
          {
            conversation_id: conversationId,
            provider: room.provider,
            team_mode: room.teamMode,
            allow_web: room.allowWeb,
            allow_images: room.allowImages,
          },
          { ignoreDuplicates: true }, // marked already, when the first answer got lost
        ),
      )
      return room
    },

    async leaveEncryptedGroup(conversationId: string) {
      await call(functions.leaveGroup, { target_conversation_id: conversationId })
      // Runs only after the service let one go: a failed leave must not cost the keys of a chat
      // one still belongs to. A failed cleanup doesn't turn a finished leave into an error.
      await keys.clearStoredConversationKeys([conversationId]).catch(() => {})
    },

    /** The service decides what is stored, and its clock when that began. */
    async setConversationRetention(conversationId: string, minutes: number | null) {
      // The answer counts, not `minutes`: null becomes undefined, which means no auto-delete, and
      // anything else is read as a number.
      const stored = await call<unknown>(functions.setRetention, {
        target_conversation_id: conversationId,
        requested_minutes: minutes,
      })
      // The change has already happened, so a failure of this second read costs just `changedAt`
      // and isn't reported as a failed change.
      const [row] = await answer<Pick<ConversationRow, 'retention_changed_at'>[]>(
        client.from(tables.conversations).select('retention_changed_at').eq('id', conversationId),
      ).catch(() => [])
      return {
        retentionMinutes: stored === null ? undefined : Number(stored),
        changedAt: row?.retention_changed_at ?? undefined,
      }
    },

    async setConversationNotificationSound(conversationId: string, sound: NotificationSound) {
      const stored = await call<Partial<NotificationSound> | null>(functions.setNotificationSound, {
        target_conversation_id: conversationId,
        mute_indefinitely: sound.mutedIndefinitely,
        mute_until: sound.mutedUntil,
      })
      // Brings an empty or partial answer into full shape: muting without end needs a real `true`,
      // and a missing time becomes null.
      return {
        mutedIndefinitely: stored?.mutedIndefinitely === true,
        mutedUntil: typeof stored?.mutedUntil === 'string' ? stored.mutedUntil : null,
      }
    },

    async updateEncryptedGroupTitle(conversationId: string, title: EncryptedEnvelope) {
      // An update that matches no row is not an error to the service, it gives an empty list. The
      // ids are asked back to notice that. A chat that isn't a group ends the same way, because of
      // the filter on `kind`.
      const changed = await answer<unknown[]>(
        client
          .from(tables.conversations)
          .update({
            title_ciphertext: title.ciphertext,
            title_nonce: title.nonce,
            title_aad: title.aad,
            updated_at: new Date().toISOString(),
          })
          .eq('id', conversationId)
          .eq('kind', 'group')
          .select('id'),
      )
      if (!changed.length) throw new Error('Нет прав для изменения названия группы')
    },

    async clearEncryptedConversationHistory(conversationId: string): Promise<string[]> {
      // Read before the clearing, since the paths are found through the messages. The files are
      // not removed here; the caller gets their paths.
      const paths = await attachmentPaths(conversationId)
      await call(functions.clearHistory, { target_conversation_id: conversationId })
      return paths
    },

    /** The row goes first: a refusal must not cost the chat its files. Gives the files that are now nobody's. */
    async deleteEncryptedConversation(conversationId: string): Promise<string[]> {
      const table = () => client.from(tables.conversations)
      // Both reads must be done before the delete, which takes away the rows that name the files.
      const [paths, [row]] = await Promise.all([
        attachmentPaths(conversationId),
        answer<{ avatar_path: string | null }[]>(table().select('avatar_path').eq('id', conversationId)),
      ])
      const deleted = await answer<unknown[]>(table().delete().eq('id', conversationId).select('id'))
      // No deleted row has two meanings. If the chat is still there, the service refused; if it
      // isn't, somebody deleted it before, and that counts as success.
      if (!deleted.length) {
        const left = await answer<unknown[]>(table().select('id').eq('id', conversationId))
        if (left.length) throw new Error('Только владелец может удалить группу')
      }
      // In that second case the chat's row may have been gone at the first read too, so there may
      // be no picture to name.
      return row?.avatar_path ? [...paths, row.avatar_path] : paths
    },
  }

  // Goes over all senders' messages in the chat and skips those without a file.
  async function attachmentPaths(conversationId: string) {
    const rows = await answer<{ attachment_path: string }[]>(
      client
        .from(tables.messages)
        .select('attachment_path')
        .eq('conversation_id', conversationId)
        .not('attachment_path', 'is', null),
    )
    return rows.map((row) => row.attachment_path)
  }
}
