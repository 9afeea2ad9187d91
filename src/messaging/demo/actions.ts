// The interface without a service: everything works on this screen and nothing leaves it.
import type { StoreApi } from 'zustand/vanilla'

import { createMatter } from '../../lib/work/matter.ts'
import { avatarLetters, EMPTY_PREVIEW } from '../backend/conversationList.ts'
import { attachmentLabel } from '../kinds/index.ts'
import { removeAlbumMembers } from '../payloads/index.ts'
import type { MessengerActions } from '../session.ts'
import { createChats, previewOf, sortConversations } from '../store/chats.ts'
import { withReaction } from '../store/windows/states.ts'
import type { Conversation, GroupMember, Message, MessengerState } from '../types.ts'
import { demoMe } from './people.ts'

/**
 * Milliseconds in a minute, for retention times, which are kept in minutes.
 */
const MINUTE = 60_000
const nothing = async () => {}

/**
 * The store must hold the demo chats before this is called, as openDemo sees to: the people one
 * can find are gathered from them right here, once. Each method then reads the store afresh, so a
 * change of user takes effect at the next call.
 */
export function createDemoActions({
  store,
  now,
}: {
  store: StoreApi<MessengerState>
  now: () => number
}): MessengerActions {
  // A session passes a check that turns false when its user leaves; the demo goes on for as long
  // as the page does.
  const chats = createChats({ store, matter: createMatter(() => true) })
  // Nobody need be signed in: without an actor one writes as the demo person.
  const me = () => chats.get().actorId ?? demoMe.id
  // The demo person's messages stay one's own under another name. With 'guest' selected, both
  // 'guest' and 'me' may be edited or deleted, but not 'alex'.
  const isMine = ({ senderId }: Message) => senderId === me() || senderId === demoMe.id
  // Keeps the order of the window, not that of the ids. Ids that are not found, and messages
  // without a local file, are left out silently.
  const readable = (conversationId: string, ids: readonly string[]) =>
    chats.window(conversationId).filter(({ id, attachment }) => ids.includes(id) && attachment?.localUri)
  const time = () => new Date(now()).toISOString()
  const { changeConversation, changeMessage } = chats
  // The map keeps one entry for each id, and the last copy wins: Alex is an admin in 'team' but a
  // member in 'family', so the copy kept here says member. Oneself is left out and can't be found
  // by a search.
  const everybody = [
    ...new Map(
      chats.get().conversations.flatMap(({ members }) => members.map((one) => [one.id, one])),
    ).values(),
  ].filter(({ id }) => id !== demoMe.id)

  // Every message written here goes through this: it is appended, marked as sent at once since
  // nobody has to confirm it, and then becomes the preview of its chat. The given fields are
  // spread last and so win over the defaults.
  function show(conversationId: string, fields: Pick<Message, 'plaintext' | 'kind'> & Partial<Message>) {
    // Undefined and 0 both mean that messages stay. With 60, a message expires 3,600,000 ms after
    // it was written.
    const minutes = chats.conversation(conversationId)?.retentionMinutes
    const message: Message = {
      id: crypto.randomUUID(),
      conversationId,
      senderId: me(),
      createdAt: chats.timeNow(conversationId),
      expiresAt: minutes ? new Date(now() + minutes * MINUTE).toISOString() : undefined,
      status: 'sending',
      reactions: [],
      ...fields,
    }
    chats.setWindow(conversationId, [...chats.window(conversationId), message])
    changeMessage(conversationId, message.id, (copy) => ({ ...copy, status: 'sent' }))
    changeConversation(conversationId, previewOf(message))
    return message.id
  }

  // The row wins over the defaults: a direct chat passes a memberCount of 2, while a new group
  // keeps 1, its owner.
  function add(
    row: Pick<Conversation, 'id' | 'type' | 'title' | 'lastMessage' | 'members'> & Partial<Conversation>,
  ) {
    const made = {
      avatar: avatarLetters(row.title),
      memberCount: 1,
      unreadCount: 0,
      updatedAt: time(),
      ...row,
    }
    chats.setList(sortConversations([{ canManageRetention: true, ...made }, ...chats.get().conversations]))
    chats.setWindow(row.id, [])
    // No keys are handed out here, so none can be missing.
    return { id: row.id, missingKeys: 0 }
  }

  function person(userId: string) {
    const found = chats.get().contacts.find(({ id }) => id === userId)
    if (!found) throw new Error('Пользователь не найден')
    return found
  }

  function changeMembers(conversationId: string, change: (members: GroupMember[]) => GroupMember[]) {
    const row = chats.conversation(conversationId)
    if (!row) return
    const members = change(row.members)
    // The count moves by the difference, because a chat may count more people than it lists:
    // 'team' has 8 and lists 3, so removing one gives 8 + 2 - 3 = 7. It never falls below 1.
    const memberCount = Math.max(1, row.memberCount + members.length - row.members.length)
    changeConversation(conversationId, { members, memberCount })
  }

  async function remove(conversationId: string) {
    chats.setList(chats.get().conversations.filter(({ id }) => id !== conversationId))
    chats.dropWindows([conversationId])
  }

  // Kept under a name so that methods can call one another through it and need no particular
  // receiver.
  const actions: MessengerActions = {
    // Nothing is anywhere else, so there is nothing to fetch.
    refresh: nothing,
    refreshConversationMessages: nothing,
    probeConversationMessages: nothing,
    reconcileIncomingMessage: nothing,
    loadEarlierConversationMessages: nothing,
    loadLaterConversationMessages: nothing,
    showLatestConversationMessages: nothing,
    hydrateConversationMedia: nothing,
    setHistoryViewport: () => {},
    retryMessage: nothing,
    async ensureConversationMessages(conversationId) {
      // The window is the whole history, so there is nothing to load in either direction.
      chats.setHistory(conversationId, { ready: true, hasEarlier: false, hasLater: false })
    },
    // A new array: the caller may reorder it without touching the window.
    loadAllConversationMessages: async (conversationId) => [...chats.window(conversationId)],
    showConversationMessage: async (conversationId, id) => !!chats.message(conversationId, id),
    async markConversationRead(conversationId) {
      changeConversation(conversationId, { unreadCount: 0 })
    },
    async searchContacts(query) {
      const needle = query.toLowerCase().replace('@', '')
      const matches = ({ displayName, handle }: GroupMember) =>
        `${displayName} ${handle}`.toLowerCase().includes(needle)
      chats.set({ contacts: everybody.filter(matches) })
    },

    async sendText(conversationId, text, replyToId, forwardedFrom) {
      const plaintext = text.trim()
      // Blank text is dropped without an error.
      if (plaintext) show(conversationId, { plaintext, kind: 'text', replyToId, forwardedFrom })
    },
    async sendAttachment(conversationId, attachment, replyToId, forwardedFrom) {
      if (!attachment.localUri) throw new Error('Файл не найден')
      // A caption of spaces trims to an empty string, which also has to give way to the label.
      const plaintext = attachment.caption?.trim() || attachmentLabel(attachment)
      return show(conversationId, { plaintext, kind: attachment.kind, replyToId, forwardedFrom, attachment })
    },
    async sendAgentText(conversationId, text, agent, { browserAction, activity } = {}) {
      const plaintext = text.trim()
      if (!plaintext) return undefined
      // The id goes back to the caller, who needs it to change the text through
      // updateAgentActivity.
      return show(conversationId, { plaintext, kind: 'text', agent, browserAction, agentActivity: activity })
    },
    async updateAgentActivity(conversationId, id, plaintext) {
      chats.changeMessage(conversationId, id, (message) => ({ ...message, plaintext }))
    },
    async sendAgentAttachment(conversationId, attachment, agent) {
      show(conversationId, {
        plaintext: attachmentLabel(attachment),
        kind: attachment.kind,
        attachment,
        agent,
      })
    },
    async postAgentResult(conversationId, plaintext, agent) {
      show(conversationId, { plaintext, kind: 'text', agent })
      return true
    },
    async sendImageAlbum(conversationId, images, caption, replyToId) {
      if (images.length > 1) throw new Error('Для отправки альбомов установите последнюю версию Talvek')
      // The caption of the call replaces the picture's own. An empty list ends here too, and
      // sendAttachment throws because there is no local file.
      await actions.sendAttachment(conversationId, { ...images[0], caption }, replyToId)
    },
    async restoreConversationAttachment(conversationId, id) {
      const message = chats.message(conversationId, id)
      if (!message?.attachment?.localUri) throw new Error('room_media_source_unavailable')
      // The file is already at hand, so nothing was opened that would have to be released.
      return { message, release: () => {} }
    },
    // Unlike the restoring of a single attachment, these two don't throw for a missing file; the
    // list just gets shorter.
    restoreConversationImages: async (id, ids) => ({ images: readable(id, ids), release: () => {} }),
    restoreConversationDocuments: async (id, ids) => ({ documents: readable(id, ids), release: () => {} }),
    async editText(conversationId, id, text) {
      const message = chats.message(conversationId, id)
      const plaintext = text.trim()
      // Only the kind 'text' passes, so the caption of an attachment can't be edited.
      if (!plaintext || !message || !isMine(message) || message.kind !== 'text') {
        throw new Error('Можно изменить только своё текстовое сообщение')
      }
      changeMessage(conversationId, id, (copy) => ({ ...copy, plaintext, editedAt: time() }))
    },
    async deleteMessages(conversationId, ids) {
      const gone = new Set(ids)
      const messages = chats.window(conversationId).filter(({ id }) => gone.has(id))
      // Checked before anything changes: one message of somebody else's keeps the entire
      // selection. Ids that are not in the window don't count.
      if (!messages.every(isMine)) throw new Error('Можно удалить только свои сообщения')
      chats.setWindow(conversationId, removeAlbumMembers(chats.window(conversationId), gone))
      // Read again after the removal, so the preview comes from the last message left, or from
      // undefined when none is.
      changeConversation(conversationId, previewOf(chats.window(conversationId).at(-1)))
    },
    async forwardMessages(target, messages) {
      // One after another, so that the copies keep the order of the originals.
      for (const { plaintext, attachment, forwardedFrom, senderId } of messages) {
        const sender = [demoMe, ...everybody].find(({ id }) => id === senderId)
        // A message that was forwarded before keeps its first author. Otherwise the sender is
        // named, and one who is not among the demo people, such as 'guest', gets the general word.
        const origin = forwardedFrom ?? { senderId, senderName: sender?.displayName ?? 'Участник' }
        if (attachment) await actions.sendAttachment(target, attachment, undefined, origin)
        else await actions.sendText(target, plaintext, undefined, origin)
      }
    },
    async toggleReaction(conversationId, id, emoji) {
      changeMessage(conversationId, id, (message) => {
        const own = message.reactions?.find(({ userIds }) => userIds.includes(me()))?.emoji
        // Choosing the emoji one already has passes undefined, which takes it back; another emoji
        // is passed on as the new choice.
        return {
          ...message,
          reactions: withReaction(message.reactions, me(), own === emoji ? undefined : emoji),
        }
      })
    },

    async startDirect(userId) {
      // Groups list the same people, so the type has to be compared as well.
      const isWith = (row: Conversation) =>
        row.type === 'direct' && row.members.some(({ id }) => id === userId)
      const existing = chats.get().conversations.find(isWith)
      if (existing) return { id: existing.id, missingKeys: 0 }
      const other = person(userId)
      const lastMessage = 'Новый защищённый чат'
      const members = [other]
      // Follows from the person, so a chat that was deleted and started again has the same id.
      const id = `local-direct-${userId}`
      return add({ id, type: 'direct', title: other.displayName, memberCount: 2, lastMessage, members })
    },
    // The photo is shown straight from its local uri. Nothing is uploaded, so no upload can fail.
    createGroup: async (title, _members, photo) => ({
      ...add({
        id: crypto.randomUUID(),
        type: 'group',
        title,
        avatarPath: photo?.uri,
        avatarUrl: photo?.uri,
        lastMessage: 'Группа создана',
        canManageMembers: true,
        ownerId: me(),
        members: [],
      }),
      avatarUploadFailed: false,
    }),
    async createAiRoom(title, members) {
      const made = await actions.createGroup(title, members)
      const aiRoom = { provider: 'auto', teamMode: 'auto', allowWeb: true, allowImages: true }
      changeConversation(made.id, { aiRoom })
      return made
    },
    async addGroupMember(conversationId, userId) {
      const member = { ...person(userId), groupRole: 'member' as const }
      // Somebody already there is replaced, not listed twice, and the count stays as it was.
      changeMembers(conversationId, (members) => [...members.filter(({ id }) => id !== userId), member])
      return { missingKeys: 0 }
    },
    async removeGroupMember(conversationId, userId) {
      changeMembers(conversationId, (members) => members.filter(({ id }) => id !== userId))
    },
    async setGroupMemberRole(conversationId, userId, groupRole) {
      changeMembers(conversationId, (members) =>
        members.map((member) => (member.id === userId ? { ...member, groupRole } : member)),
      )
    },
    async setGroupMemberAiPermissions(conversationId, userId, rights) {
      changeMembers(conversationId, (members) =>
        members.map((member) => (member.id === userId ? { ...member, ...rights } : member)),
      )
    },
    async renameGroup(conversationId, name) {
      const title = name.trim()
      // Measured after trimming, in UTF-16 units: 80 pass, 81 don't, and an emoji takes two or
      // more.
      if (!title || title.length > 80) throw new Error('Название должно содержать от 1 до 80 символов')
      changeConversation(conversationId, { title, avatar: avatarLetters(title), updatedAt: time() })
    },
    async updateGroupPhoto(conversationId, photo) {
      changeConversation(conversationId, { avatarPath: photo?.uri, avatarUrl: photo?.uri, updatedAt: time() })
    },
    async setRetention(conversationId, minutes) {
      // Counted from now, not from when each message was written: 60 minutes set at 12:00 let a
      // message of 11:30 expire at 13:00. Null or 0 takes the expiry off the messages already
      // there.
      const expiresAt = minutes ? new Date(now() + minutes * MINUTE).toISOString() : undefined
      const retentionMinutes = minutes ?? undefined
      changeConversation(conversationId, { retentionMinutes, lastMessageExpiresAt: expiresAt })
      const window = chats.window(conversationId).map((message) => ({ ...message, expiresAt }))
      chats.setWindow(conversationId, window)
    },
    async setNotificationSound(conversationId, { mutedIndefinitely, mutedUntil }) {
      // Worked out once, at this moment. A time already past, or one that can't be parsed, leaves
      // the chat unmuted.
      changeConversation(conversationId, {
        isMuted: mutedIndefinitely || (!!mutedUntil && Date.parse(mutedUntil) > now()),
        notificationSoundMutedIndefinitely: mutedIndefinitely,
        notificationSoundMutedUntil: mutedUntil ?? undefined,
      })
    },
    async clearHistory(conversationId) {
      chats.setWindow(conversationId, [])
      // The placeholder must come after the empty preview, whose text it replaces.
      changeConversation(conversationId, {
        ...previewOf(undefined),
        lastMessage: EMPTY_PREVIEW,
        unreadCount: 0,
      })
    },
    deleteConversation: remove,
    leaveGroup: remove,
  }
  return actions
}
