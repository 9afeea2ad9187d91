// Photos sent together: each message of an album names all of them, so one that is gone must be remembered.
import type { Album, Message } from '../types.ts'
import { isRecord } from './record.ts'

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i

export function parseAlbum(value: unknown): Album | undefined {
  if (!isRecord(value) || !isUuid(value.id)) return undefined
  const { id, index, items } = value
  if (!Array.isArray(items) || items.length < 2 || items.length > 10 || !items.every(isItem)) return undefined
  if (typeof index !== 'number' || !Number.isInteger(index) || index < 0 || index >= items.length)
    return undefined
  if (new Set(items.map((item) => item.messageId)).size < items.length) return undefined
  return { id, index, items: items.map(({ messageId, width, height }) => ({ messageId, width, height })) }
}

const isUuid = (value: unknown): value is string => typeof value === 'string' && UUID.test(value)
const isSide = (value: unknown) => typeof value === 'number' && value > 0 && value <= 100_000

function isItem(value: unknown): value is Album['items'][number] {
  return isRecord(value) && isUuid(value.messageId) && isSide(value.width) && isSide(value.height)
}

/** Takes messages out of a list and marks them as unavailable in what remains of their albums. */
export function removeAlbumMembers(messages: readonly Message[], removed: ReadonlySet<string>): Message[] {
  return messages
    .filter((message) => !removed.has(message.id))
    .map((message) => withoutMembers(message, removed))
}

/** Remembers which photos of a message's album are gone. */
export function withoutMembers(message: Message, gone: ReadonlySet<string>): Message {
  const known = message.unavailableAlbumIds ?? []
  const news = (message.attachment?.album?.items ?? [])
    .map((item) => item.messageId)
    .filter((id) => gone.has(id) && !known.includes(id))
  return news.length ? { ...message, unavailableAlbumIds: [...known, ...news] } : message
}
