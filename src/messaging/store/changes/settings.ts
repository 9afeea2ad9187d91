// A chat's name, picture, sound and auto-delete.
import { avatarLetters } from '../../backend/conversationList.ts'
import { NO_GROUP_KEY, type ConversationWrites } from '../../backend/conversations.ts'
import { encryptTitle } from '../../crypto/index.ts'
import type { Translate } from '../../../i18n/index.ts'
import type { Avatars } from '../../profiles/index.ts'
import type { Conversation, GroupPhoto, NotificationSound } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { checkedGroupTitle } from './groupTitle.ts'
import type { Retain } from './retention.ts'

export function createSettings({
  chats,
  writes,
  avatars,
  retain,
  keyOf,
  t,
  now,
}: {
  chats: Chats
  writes: ConversationWrites
  avatars: Avatars
  retain: Retain
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  t: Translate
  now: () => number
}) {
  /** Shows a change before the service has it, and takes back just that change when it is refused. */
  async function optimistic(id: string, change: Partial<Conversation>, work: () => Promise<void>) {
    // Taken before the change, or the undo would put back the new values. A chat that isn't in the
    // list gives undefined, and then there is nothing to undo.
    const before = chats.conversation(id)
    chats.changeConversation(id, change)
    try {
      await work()
    } catch (error) {
      if (before) {
        // Going by the names in the change leaves alone what else happened to the row: after a
        // refused rename the old title returns, and a lastMessage that came meanwhile stays.
        const names = Object.keys(change) as (keyof Conversation)[]
        chats.changeConversation(id, Object.fromEntries(names.map((name) => [name, before[name]])))
      }
      throw error
    }
  }

  return {
    async setRetention(conversationId: string, minutes: number | null) {
      // Null skips the check and goes to the service as it is; 0, 61 and 1.5 are refused before
      // anything is sent.
      if (minutes !== null && (!Number.isInteger(minutes) || minutes < 1 || minutes > 60)) {
        throw new Error('Укажите время от 1 до 60 минут')
      }
      const { retentionMinutes, changedAt } = await writes.setConversationRetention(conversationId, minutes)
      // Works with the minutes the service answered, not those asked for. Without a changedAt the
      // chat's own timeNow is used.
      await retain(conversationId, retentionMinutes, changedAt ?? chats.timeNow(conversationId))
    },

    async setNotificationSound(conversationId: string, sound: NotificationSound) {
      const { mutedIndefinitely, mutedUntil } = await writes.setConversationNotificationSound(
        conversationId,
        sound,
      )
      // isMuted holds for this moment: a mutedUntil equal to now or earlier no longer mutes.
      // Nothing here turns it back when the time passes, so the end is stored beside it.
      chats.changeConversation(conversationId, {
        isMuted: mutedIndefinitely || (!!mutedUntil && Date.parse(mutedUntil) > now()),
        notificationSoundMutedIndefinitely: mutedIndefinitely,
        notificationSoundMutedUntil: mutedUntil ?? undefined,
      })
    },

    async renameGroup(conversationId: string, name: string) {
      const row = chats.conversation(conversationId)
      // A chat that isn't in the list is refused too, while an undefined canManageRetention lets
      // the change through: just false forbids it.
      if (row?.type !== 'group' || row.canManageRetention === false) {
        throw new Error('Нет прав для изменения названия группы')
      }
      const title = checkedGroupTitle(name)
      const change = { title, avatar: avatarLetters(title), updatedAt: chats.timeNow(conversationId) }
      await optimistic(conversationId, change, async () => {
        // The key is asked for inside the work, so a missing one also takes the new title back.
        const key = await keyOf(conversationId)
        if (!key) throw new Error(NO_GROUP_KEY)
        await writes.updateEncryptedGroupTitle(conversationId, encryptTitle(title, key))
      })
    },

    async updateGroupPhoto(conversationId: string, photo: GroupPhoto | null) {
      const row = chats.conversation(conversationId)
      if (row?.type !== 'group' || row.canManageMembers === false)
        throw new Error(t('photos.noGroupPermission'))
      const updatedAt = chats.timeNow(conversationId)
      // avatarPath keeps its value here and is named so that a refusal puts it back too. The local
      // picture shows during the upload; null empties avatarUrl at once.
      const change = { avatarUrl: photo?.uri, avatarPath: row.avatarPath, updatedAt }
      await optimistic(conversationId, change, async () => {
        if (photo) {
          const { path, url } = await avatars.uploadGroupAvatar(conversationId, photo, row.avatarPath)
          // Without a url from the upload the local picture stays.
          chats.changeConversation(conversationId, { avatarPath: path, avatarUrl: url ?? photo.uri })
        } else {
          await avatars.removeGroupAvatar(conversationId, row.avatarPath)
          chats.changeConversation(conversationId, { avatarPath: undefined, avatarUrl: undefined })
        }
      })
    },
  }
}
