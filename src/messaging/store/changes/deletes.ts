// Deletes own messages for everybody.
import type { MessageWrites } from '../../backend/messageWrites.ts'
import type { Outbox } from '../../outbox/index.ts'
import { removeAlbumMembers } from '../../payloads/index.ts'
import type { Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { DELETED_MS, type Holds } from '../holds.ts'
import type { Purge } from '../purge.ts'
import { isPending } from '../windows/merge.ts'

export type Deletes = ReturnType<typeof createDeletes>

/** Where the sealed files of a message lie. */
export function sealedPaths({ attachment }: Message): string[] {
  // A soundtrack is sealed as a file of its own, so one message can give two paths; without an
  // attachment the list is empty.
  return [attachment?.encryptedPath, attachment?.soundtrack?.encryptedPath].filter(
    (path) => path !== undefined,
  )
}

export function createDeletes({
  chats,
  holds,
  outbox,
  writes,
  purge,
  userId,
}: {
  chats: Chats
  holds: Holds
  outbox: Outbox
  writes: MessageWrites
  purge: Purge
  userId: string
}) {
  /** Until the service has answered, nothing may bring these back; afterwards only answers under way could. */
  function holdDeleted(conversationId: string, messages: readonly Message[]) {
    // An endless hold doubles as the mark that a deletion is still unanswered: untold() picks out
    // just those ids, so an id settled in another way is neither confirmed nor brought back here.
    for (const { id } of messages) holds.deleted.add(id, Infinity)
    /** The feed may tell of a deletion before its answer comes, or when none ever comes. */
    const untold = () => messages.filter(({ id }) => holds.deleted.isEndless(id))
    return {
      confirm() {
        for (const { id } of untold()) holds.deleted.add(id, DELETED_MS)
      },
      refuse() {
        // Listed before the release, because untold() reads the very holds that are released next.
        const refused = untold()
        for (const { id } of refused) holds.deleted.release(id)
        restore(conversationId, refused)
      },
    }
  }

  /** Puts back what a refused deletion took away, beside whatever came meanwhile. */
  function restore(conversationId: string, removed: readonly Message[]) {
    const back = new Set(removed.map(({ id }) => id))
    // Returning ids are first taken out of the window, so that none stands there twice. They also
    // leave the lists of unavailable album members: with a and b listed and a coming back, b
    // remains; with a alone, the list becomes undefined.
    const window = chats
      .window(conversationId)
      .filter(({ id }) => !back.has(id))
      .map((message) => {
        if (!message.unavailableAlbumIds) return message
        const unavailable = message.unavailableAlbumIds.filter((id) => !back.has(id))
        return { ...message, unavailableAlbumIds: unavailable.length ? unavailable : undefined }
      })
    chats.setWindow(conversationId, [
      ...window,
      ...removed.filter((message) => isPending(message) || chats.hasPlaceFor(message)),
    ])
    chats.showNewest(conversationId)
  }

  return {
    holdDeleted,

    async deleteMessages(conversationId: string, messageIds: readonly string[]) {
      // Empty ids are dropped and repeated ones count once, so ['a', 'a', ''] asks for one
      // message. The size is compared with the messages found below.
      const ids = new Set(messageIds.filter(Boolean))
      if (!ids.size) return
      const messages = chats.window(conversationId).filter(({ id }) => ids.has(id))
      // All or nothing: one id that isn't in the window, or one message of somebody else, refuses
      // the whole request before anything has changed.
      if (messages.length < ids.size || messages.some(({ senderId }) => senderId !== userId)) {
        throw new Error('Можно удалить только свои сообщения')
      }
      const matter = chats.matterOf(conversationId)
      const hold = holdDeleted(conversationId, messages)
      chats.setWindow(conversationId, removeAlbumMembers(chats.window(conversationId), ids))
      chats.showNewest(conversationId)
      try {
        // The service's deletion is handed to the outbox as a callback, so it runs under the
        // outbox's control together with the cancelling of queued copies.
        await outbox.cancelQueuedMessages([...ids], () =>
          writes.deleteEncryptedMessages({
            ids: [...ids],
            senderId: userId,
            attachmentPaths: messages.flatMap(sealedPaths),
          }),
        )
      } catch (error) {
        if (matter.current) hold.refuse()
        throw error
      }
      // Stands outside the try: the service has deleted by now, so a failing purge rejects the
      // call but doesn't bring the messages back.
      hold.confirm()
      await purge(async (cache) => {
        for (const { id, attachment } of messages) await cache.removeMessage(id, attachment)
      })
    },
  }
}
