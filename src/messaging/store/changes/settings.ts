// A chat's name, picture, sound and auto-delete.
import { avatarLetters } from '../../backend/conversationList.ts'
import { NO_GROUP_KEY, type ConversationWrites } from '../../backend/conversations.ts'
import { encryptTitle } from '../../crypto/index.ts'
import type { Translate } from '../../../i18n/index.ts'
import type { Avatars } from '../../profiles/index.ts'
import type { Conversation, GroupPhoto, Message, NotificationSound } from '../../types.ts'
import { expiryAfter, type Chats } from '../chats.ts'
import { checkedGroupTitle } from './groupTitle.ts'
import type { Purge } from '../purge.ts'
import { isPending } from '../windows/merge.ts'

export function createSettings({
  chats,
  writes,
  avatars,
  purge,
  keyOf,
  t,
  now,
}: {
  chats: Chats
  writes: ConversationWrites
  avatars: Avatars
  purge: Purge
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  t: Translate
  now: () => number
}) {
  /** Shows a change before the service has it, and takes back just that change when it is refused. */
  async function optimistic(id: string, change: Partial<Conversation>, work: () => Promise<void>) {
    const before = chats.conversation(id)
    chats.changeConversation(id, change)
    try {
      await work()
    } catch (error) {
      if (before) {
        const names = Object.keys(change) as (keyof Conversation)[]
        chats.changeConversation(id, Object.fromEntries(names.map((name) => [name, before[name]])))
      }
      throw error
    }
  }

  /** Everything written before the change goes at the same moment, counted from the change. */
  async function retain(id: string, minutes: number | undefined, changedAt: string) {
    const expiresAt = expiryAfter(changedAt, minutes)
    const isOlder = (message: Message) => !isPending(message) && message.createdAt <= changedAt
    await purge(async (cache) => {
      await cache.setRetention(id, expiresAt, changedAt)
      await cache.persist([], { [id]: chats.window(id).filter((message) => !isOlder(message)) })
    })
    const row = chats.conversation(id)
    const lastMessageExpiresAt = row && row.updatedAt <= changedAt ? expiresAt : row?.lastMessageExpiresAt
    chats.changeConversation(id, {
      retentionMinutes: minutes,
      retentionChangedAt: changedAt,
      lastMessageExpiresAt,
    })
    chats.setWindow(
      id,
      chats.window(id).map((message) => (isOlder(message) ? { ...message, expiresAt } : message)),
    )
  }

  return {
    /** Somebody else changed it, maybe long ago. */
    retentionChanged: ({ id, retentionMinutes, retentionChangedAt }: Conversation) =>
      retentionChangedAt ? retain(id, retentionMinutes, retentionChangedAt) : undefined,

    async setRetention(conversationId: string, minutes: number | null) {
      if (minutes !== null && (!Number.isInteger(minutes) || minutes < 1 || minutes > 60)) {
        throw new Error('Укажите время от 1 до 60 минут')
      }
      const { retentionMinutes, changedAt } = await writes.setConversationRetention(conversationId, minutes)
      await retain(conversationId, retentionMinutes, changedAt ?? chats.timeNow(conversationId))
    },

    async setNotificationSound(conversationId: string, sound: NotificationSound) {
      const { mutedIndefinitely, mutedUntil } = await writes.setConversationNotificationSound(
        conversationId,
        sound,
      )
      chats.changeConversation(conversationId, {
        isMuted: mutedIndefinitely || (!!mutedUntil && Date.parse(mutedUntil) > now()),
        notificationSoundMutedIndefinitely: mutedIndefinitely,
        notificationSoundMutedUntil: mutedUntil ?? undefined,
      })
    },

    async renameGroup(conversationId: string, name: string) {
      const row = chats.conversation(conversationId)
      if (row?.type !== 'group' || row.canManageRetention === false) {
        throw new Error('Нет прав для изменения названия группы')
      }
      const title = checkedGroupTitle(name)
      const change = { title, avatar: avatarLetters(title), updatedAt: chats.timeNow(conversationId) }
      await optimistic(conversationId, change, async () => {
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
      const change = { avatarUrl: photo?.uri, avatarPath: row.avatarPath, updatedAt }
      await optimistic(conversationId, change, async () => {
        if (photo) {
          const { path, url } = await avatars.uploadGroupAvatar(conversationId, photo, row.avatarPath)
          chats.changeConversation(conversationId, { avatarPath: path, avatarUrl: url ?? photo.uri })
        } else {
          await avatars.removeGroupAvatar(conversationId, row.avatarPath)
          chats.changeConversation(conversationId, { avatarPath: undefined, avatarUrl: undefined })
        }
      })
    },
  }
}
