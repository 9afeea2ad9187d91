// How messages and conversations lie in the cache: as JSON, which leaves out what is undefined.
import type { Conversation, Message } from '../types.ts'

const HIDDEN_PREVIEW = 'Защищённый чат'

export const isExpired = (expiresAt: string | undefined, now: string) => !!expiresAt && expiresAt <= now

/** A preview must not outlive the message it shows. */
export function hideExpiredPreview(conversation: Conversation, now: string): Conversation {
  if (!isExpired(conversation.lastMessageExpiresAt, now)) return conversation
  return {
    ...conversation,
    lastMessage: HIDDEN_PREVIEW,
    lastMessageKind: undefined,
    lastMessageExpiresAt: undefined,
  }
}

/** Rows of earlier versions tell by their words alone that a key is missing, or a sticker or video note came last. */
export function readConversation(data: string): Conversation {
  const row = JSON.parse(data) as Conversation
  const { lastMessageKind: kind, lastMessage: label } = row
  if (kind === 'image' && /^Стикер( \S+)?$/.test(label)) return { ...row, lastMessageKind: 'sticker' }
  if (kind === 'video' && label === 'Видеосообщение') return { ...row, lastMessageKind: 'videoNote' }
  if (!kind && label === 'Ключ ожидает устройство') return { ...row, keyMissing: true }
  return row
}

/** Without what belongs to this session only: the sealed form, and addresses of files. */
export function strip(message: Message): Message {
  const { attachment } = message
  return {
    ...message,
    encrypted: undefined,
    attachment: attachment && {
      ...attachment,
      localUri: undefined,
      isBroken: undefined,
      transferProgress: undefined,
      soundtrack: attachment.soundtrack && { ...attachment.soundtrack, localUri: undefined },
    },
  }
}
