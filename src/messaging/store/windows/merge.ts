// How a loaded page and the window on screen become one: what is being sent, was edited or arrived meanwhile
// must survive a page that was read a moment before.
import type { Attachment, Message, MessageStatus } from '../../types.ts'
import type { Holds } from '../holds.ts'

export const isPending = ({ status }: Pick<Message, 'status'>) => status === 'sending' || status === 'failed'
export const isExpired = ({ expiresAt }: Pick<Message, 'expiresAt'>, now: number) =>
  !!expiresAt && Date.parse(expiresAt) <= now

const RANK: Record<MessageStatus, number> = { sending: 0, failed: 0, sent: 1, delivered: 2, read: 3 }

/** What was delivered never becomes undelivered again. */
export function mergeMessageStatus(current: MessageStatus, next: MessageStatus): MessageStatus {
  return RANK[next] >= RANK[current] ? next : current
}

/** Only a fresh edit is newer than what the service says: any other was cut off on its way there. */
function withFreshEdit(message: Message, copy: Message, holds: Holds): Message {
  const isNewer = Date.parse(copy.editedAt ?? '') > Date.parse(message.editedAt ?? '1970-01-01')
  if (!isNewer || !holds.edits.has(copy.id)) return message
  return { ...message, plaintext: copy.plaintext, editedAt: copy.editedAt }
}

/**
 * The service's time counts, which a message that still waits will get only when it arrives: behind all others. A
 * file takes longest, and the texts written meanwhile overtake it.
 */
export function byTime(a: Message, b: Message): number {
  if (delayOf(a) !== delayOf(b)) return delayOf(a) - delayOf(b)
  if (a.createdAt !== b.createdAt) return a.createdAt < b.createdAt ? -1 : 1
  return a.id < b.id ? -1 : 1
}

const delayOf = (message: Message) => (!isPending(message) ? 0 : message.attachment ? 2 : 1)

/** A loaded message with what only this page knows about it. */
export function mergeCopy(loaded: Message, copy: Message | undefined, holds: Holds): Message {
  if (!copy) return loaded
  const message = withFreshEdit(loaded, copy, holds)
  return {
    ...message,
    status: mergeMessageStatus(copy.status, message.status),
    reactions: copy.reactions ?? message.reactions,
    unavailableAlbumIds: message.unavailableAlbumIds ?? copy.unavailableAlbumIds,
    attachment: keepFiles(message.attachment, copy.attachment),
  }
}

function keepFiles(attachment: Attachment | undefined, old: Attachment | undefined): Attachment | undefined {
  if (!attachment || !old) return attachment
  const { soundtrack } = attachment
  return {
    ...attachment,
    localUri: attachment.localUri ?? old.localUri,
    isBroken: old.isBroken,
    soundtrack: soundtrack && { ...soundtrack, localUri: soundtrack.localUri ?? old.soundtrack?.localUri },
  }
}

/** In no order: the page, and of the window what `keeps` names besides everything that is being sent. */
export function mergeFetchedMessages({
  fetched,
  window,
  holds,
  now,
  keeps = () => false,
}: {
  fetched: readonly Message[]
  window: readonly Message[]
  holds: Holds
  now: number
  keeps?: (message: Message) => boolean
}): Message[] {
  const copies = new Map(window.map((message) => [message.id, message]))
  const merged = fetched
    .filter((message) => !holds.deleted.has(message.id))
    .map((message) => mergeCopy(message, copies.get(message.id) ?? holds.edited.get(message.id), holds))
  for (const message of fetched) copies.delete(message.id)
  for (const message of copies.values()) {
    if (holds.deleted.has(message.id)) continue
    if (isPending(message) || (!isExpired(message, now) && keeps(message))) merged.push(message)
  }
  return merged
}
