// Sends texts, files and albums. The bubble stands on screen at once; the outbox sees to the rest, and where
// there is none the message goes straight to the service.
import type { EncryptedMessageInput, MessageWrites } from '../../backend/messageWrites.ts'
import { encryptMessage } from '../../crypto/index.ts'
import type { Outbox } from '../../outbox/index.ts'
import { serializeTextPayload } from '../../payloads/index.ts'
import type { ForwardedFrom, Message } from '../../types.ts'
import { previewOf, type Chats } from '../chats.ts'
import type { MessageStates } from '../windows/states.ts'

export const NO_STORE = 'Хранилище файлов временно недоступно. Попробуйте ещё раз.'

export type Sends = ReturnType<typeof createSends>

export function createSends({
  chats,
  states,
  outbox,
  writes,
  sendKey,
  userId,
}: {
  chats: Chats
  states: MessageStates
  outbox: Outbox
  writes: MessageWrites
  /** Throws a sentence for people when this device has no key. */
  sendKey: (conversationId: string) => Promise<Uint8Array>
  userId: string
}) {
  function newMessage(
    conversationId: string,
    fields: Pick<Message, 'plaintext' | 'kind'> & Partial<Message>,
  ): Message {
    return {
      id: crypto.randomUUID(),
      conversationId,
      senderId: userId,
      createdAt: chats.timeNow(conversationId),
      status: 'sending',
      reactions: [],
      ...fields,
    }
  }

  function show(messages: readonly Message[], preview = messages[0].plaintext) {
    const [{ conversationId }] = messages
    chats.setWindow(conversationId, [...chats.window(conversationId), ...messages])
    chats.changeConversation(conversationId, { ...previewOf(messages[0]), lastMessage: preview })
  }

  /** Shows messages and hands them to the outbox; false when there is none. */
  async function queue(messages: readonly Message[]) {
    try {
      return await outbox.enqueueMessages(messages)
    } catch (error) {
      fail(messages)
      throw error
    }
  }

  function fail(messages: readonly Message[]) {
    for (const { conversationId, id } of messages) states.setStatus(conversationId, id, 'failed')
  }

  /** For a computer without a cache. */
  async function sendNow(
    message: Message,
    seal: (key: Uint8Array) => Promise<SealedMessage> | SealedMessage,
  ) {
    try {
      const sealed = await seal(await sendKey(message.conversationId))
      const { id, conversationId, senderId, kind, replyToId } = message
      const row = { id, conversationId, senderId, kind, replyToId, ...sealed }
      const times = await writes.insertEncryptedMessage(row)
      chats.changeMessage(conversationId, id, (copy) => ({ ...copy, ...times.get(id) }))
      states.setStatus(conversationId, id, 'sent')
    } catch (error) {
      fail([message])
      throw error
    }
  }

  /** By chat the text that goes straight to the service: two at once could arrive in the wrong order. */
  const underWay = new Map<string, Promise<void>>()

  async function deliverText(message: Message) {
    if (await queue([message])) return
    const { id: messageId, conversationId, plaintext, forwardedFrom } = message
    const place = { conversationId, messageId }
    const before = underWay.get(conversationId)
    const sending = sendNow(message, async (key) => {
      await before?.catch(() => {})
      return { envelope: encryptMessage(serializeTextPayload(plaintext, forwardedFrom), key, place) }
    })
    underWay.set(conversationId, sending)
    await sending
  }

  return {
    newMessage,
    show,
    queue,
    fail,
    sendNow,
    deliverText,

    /** The bubble stands in the state at once; the promise ends when the message is in safe hands. */
    async sendText(
      conversationId: string,
      text: string,
      replyToId?: string,
      forwardedFrom?: ForwardedFrom,
    ): Promise<string | undefined> {
      const plaintext = text.trim()
      if (!plaintext) return undefined
      const message = newMessage(conversationId, { plaintext, kind: 'text', replyToId, forwardedFrom })
      show([message])
      await deliverText(message)
      return message.id
    },
  }
}

export type SealedMessage = Pick<
  EncryptedMessageInput,
  'envelope' | 'attachmentPath' | 'attachmentNonce' | 'attachmentAad'
>
