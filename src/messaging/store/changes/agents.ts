// What agents write into a chat, in the name of whoever is signed in.
import type { MessageSource, MessageWrites } from '../../backend/messageWrites.ts'
import { encryptMessage } from '../../crypto/index.ts'
import { validateAttachment } from '../../kinds/limits.ts'
import { attachmentLabel } from '../../kinds/index.ts'
import { agentPreview } from '../../payloads/agent.ts'
import { serializeTextPayload } from '../../payloads/index.ts'
import type { Attachment, BrowserAction, Message, MessageAgent } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { CurrentWindows } from '../windows/current.ts'
import type { SealAttachment } from './sealing.ts'
import type { Sends } from './sends.ts'

export type AgentMessages = ReturnType<typeof createAgentMessages>

export function createAgentMessages({
  chats,
  sends,
  seal,
  writes,
  current,
  sendKey,
  userId,
  now,
}: {
  chats: Chats
  sends: Sends
  seal: SealAttachment
  writes: MessageWrites
  current: Pick<CurrentWindows, 'refreshConversationMessages'>
  sendKey: (conversationId: string) => Promise<Uint8Array>
  userId: string
  now: () => number
}) {
  const envelopeOf = (
    { id: messageId, conversationId, plaintext, agent, browserAction, agentActivity }: Message,
    key: Uint8Array,
  ) =>
    encryptMessage(serializeTextPayload(plaintext, undefined, agent, browserAction, agentActivity), key, {
      conversationId,
      messageId,
    })

  const newText = (
    conversationId: string,
    plaintext: string,
    agent: MessageAgent,
    more: Partial<Message> = {},
  ) => sends.newMessage(conversationId, { plaintext, kind: 'text', agent, ...more })

  function takeBack({ id, conversationId }: Message) {
    chats.setWindow(
      conversationId,
      chats.window(conversationId).filter((one) => one.id !== id),
    )
    chats.showNewest(conversationId)
  }

  return {
    /** The new message's id; nothing for an empty text. */
    async sendAgentText(
      conversationId: string,
      text: string,
      agent: MessageAgent,
      { browserAction, activity }: { browserAction?: BrowserAction; activity?: 'thinking' } = {},
    ): Promise<string | undefined> {
      const plaintext = text.trim()
      if (!plaintext) return undefined
      const message = newText(conversationId, plaintext, agent, { browserAction, agentActivity: activity })
      sends.show([message], agentPreview(agent, plaintext))
      try {
        await sends.sendNow(message, (key) => ({ envelope: envelopeOf(message, key) }))
      } catch (error) {
        if (activity) takeBack(message) // it would say so for ever
        throw error
      }
      return message.id
    },

    /** Rewords a message that says an agent is at work. */
    async updateAgentActivity(conversationId: string, messageId: string, text: string, agent?: MessageAgent) {
      const plaintext = text.trim()
      const shown = chats.message(conversationId, messageId)
      if (!plaintext || shown?.senderId !== userId || !shown.agent || shown.agentActivity !== 'thinking')
        return
      const edited = { ...shown, plaintext, agent: agent ?? shown.agent }
      const envelope = envelopeOf(edited, await sendKey(conversationId))
      const editedAt = new Date(now()).toISOString()
      chats.changeMessage(conversationId, messageId, (copy) => ({
        ...copy,
        plaintext,
        agent: edited.agent,
        editedAt,
        status: 'sent',
      }))
      await writes.updateEncryptedMessage({ id: messageId, senderId: userId, envelope, editedAt })
    },

    /**
     * A picture or film that agents made: shown at once, and taken back when another page was faster or when it
     * couldn't be sent. Whoever has it tries again then, and it must not stand there twice.
     */
    async sendAgentAttachment(
      conversationId: string,
      attachment: Attachment,
      agent: MessageAgent | undefined,
      source: MessageSource,
    ): Promise<void> {
      if (!attachment.localUri) throw new Error('Файл не найден')
      validateAttachment(attachment)
      const message = sends.newMessage(conversationId, {
        plaintext: attachment.caption?.trim() || attachmentLabel(attachment),
        kind: attachment.kind,
        attachment,
        agent,
      })
      sends.show([message], agent && `${agent.name}: ${message.plaintext}`)
      try {
        const sealed = await seal(message, attachment, await sendKey(conversationId))
        const { id, senderId, kind } = message
        // when the answer is lost, the message may stand there all the same: its file stays
        const isFirst = await writes.insertResult({ id, conversationId, senderId, kind, source, ...sealed })
        if (isFirst) {
          chats.changeMessage(conversationId, id, (copy) => ({ ...copy, status: 'sent' }))
          return
        }
        writes.discard([sealed.attachmentPath])
      } catch (error) {
        takeBack(message)
        throw error
      }
      takeBack(message)
      await current.refreshConversationMessages(conversationId)
    },

    /** The answer of a finished task. It isn't shown here: all pages get it from the service, once. */
    async postAgentResult(
      conversationId: string,
      text: string,
      agent: MessageAgent,
      taskId: string,
      browserAction?: BrowserAction,
    ): Promise<boolean> {
      const message = newText(conversationId, text, agent, { browserAction })
      const envelope = envelopeOf(message, await sendKey(conversationId))
      const { id, senderId } = message
      return writes.insertResult({ id, conversationId, senderId, kind: 'text', envelope, source: { taskId } })
    },
  }
}
