// Changes the words of an own message: on screen first, then wherever the message is by now.
import type { MessageWrites } from '../../backend/messageWrites.ts'
import { encryptMessage } from '../../crypto/index.ts'
import type { Outbox } from '../../outbox/index.ts'
import type { Message } from '../../types.ts'
import { previewOf, type Chats } from '../chats.ts'
import { LIVE_MS, type Holds } from '../holds.ts'
import type { MessageStates } from '../windows/states.ts'

export function createEdits({
  chats,
  holds,
  states,
  outbox,
  writes,
  sendKey,
  userId,
  now,
}: {
  chats: Chats
  holds: Holds
  states: MessageStates
  outbox: Outbox
  writes: MessageWrites
  sendKey: (conversationId: string) => Promise<Uint8Array>
  userId: string
  now: () => number
}) {
  const lastEdits = new Map<string, Promise<void>>()

  function put(message: Message) {
    const { conversationId, id } = message
    chats.changeMessage(conversationId, id, (copy) => ({
      ...copy,
      plaintext: message.plaintext,
      editedAt: message.editedAt,
    }))
    if (chats.newest(conversationId)?.id !== id) return
    const { lastMessage } = previewOf(message)
    chats.changeConversation(conversationId, { lastMessage })
  }

  async function edit(conversationId: string, id: string, plaintext: string) {
    const matter = chats.matterOf(conversationId, 'message_session_changed')
    matter.check()
    const shown = chats.message(conversationId, id)
    const isOwnText =
      shown?.senderId === userId && shown.kind === 'text' && !shown.forwardedFrom && !shown.agent && plaintext
    if (!isOwnText) throw new Error('Можно изменить только своё текстовое сообщение')

    const seal = async () =>
      encryptMessage(plaintext, await sendKey(conversationId), { conversationId, messageId: id })
    const queued = await seal()
    const before = chats.message(conversationId, id)
    if (!matter.current || !before || holds.deleted.has(id)) throw new Error('Сообщение уже удалено')
    // Rises even when the clock doesn't, so that the later edit wins everywhere.
    const time = Math.max(now(), Date.parse(before.editedAt ?? '1970-01-01') + 1)
    const editedAt = new Date(time).toISOString()
    const edited = { ...before, plaintext, editedAt }
    put(edited)
    holds.edits.add(id, Infinity)
    try {
      if (await outbox.editQueuedText(edited, queued)) return // its reports tell when it has arrived
      const envelope = await seal() // a new chat may have got another key just before the message went
      await writes.updateEncryptedMessage({ id, senderId: userId, envelope, editedAt })
      holds.edits.add(id, LIVE_MS)
      states.setStatus(conversationId, id, 'sent')
    } catch (error) {
      holds.edits.release(id)
      if (chats.message(conversationId, id)?.editedAt === editedAt) put(before)
      throw error
    }
  }

  return {
    /** Edits of one message follow each other; one that fails doesn't hold up the next. */
    editText(conversationId: string, messageId: string, text: string): Promise<void> {
      const previous = lastEdits.get(messageId)
      const mine = (async () => {
        await previous?.catch(() => {})
        await edit(conversationId, messageId, text.trim())
      })().finally(() => {
        if (lastEdits.get(messageId) === mine) lastEdits.delete(messageId)
      })
      lastEdits.set(messageId, mine)
      return mine
    },
  }
}
