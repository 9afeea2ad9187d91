/*
 * Turns conversations and cloud chats into rows of one shape and narrows them by a query. A row's
 * text and the query both go through withoutCapitals, so they are compared in the same form.
 */
import type { CloudInboxChat } from '../../cloud/index.ts'
import type { Translate } from '../../i18n/index.ts'
import { localizedMessageText, withoutCapitals, type Conversation } from '../../messaging/index.ts'

/** A row of the list of chats. */
type Entry = {
  /**
   * Cloud ids get a prefix, so a channel and a conversation with the same id remain two rows.
   */
  key: string
  /** What the search looks at. */
  text: string
} & (
  | { conversation: Conversation; preview: string; cloud?: undefined }
  | { cloud: CloudInboxChat; conversation?: undefined; preview?: undefined }
)

/** Conversations stay in their order; with bots and channels among them, all are sorted by time. */
export function entriesOf(
  conversations: readonly Conversation[],
  cloudChats: readonly CloudInboxChat[] = [],
  t: Translate,
): readonly Entry[] {
  const ours = conversations.map((conversation): Entry => {
    const { id: key, title, lastMessageKind, lastMessage } = conversation
    const preview = localizedMessageText(lastMessageKind, lastMessage, t)
    return { key, conversation, preview, text: withoutCapitals(`${title} ${preview}`) }
  })
  if (!cloudChats.length) return ours
  const theirs = cloudChats.map((cloud): Entry => {
    const { id, name, username = '' } = cloud
    return { key: `cloud:${id}`, cloud, text: withoutCapitals(`${name} ${username}`) }
  })
  // Each time is parsed once, not at every comparison. The Map keeps insertion order and the sort
  // is stable, so at equal times conversations stay ahead of cloud chats.
  const times = new Map([...ours, ...theirs].map((entry) => [entry, timeOf(entry)]))
  return [...times.keys()].toSorted((one, other) => times.get(other)! - times.get(one)!)
}

/**
 * An unreadable date gives NaN, which would upset the sort; as 0 it goes behind all later times.
 */
const timeOf = ({ cloud, conversation }: Entry) =>
  Date.parse(cloud?.updated_at ?? conversation!.updatedAt) || 0

export function holding(entries: readonly Entry[], query: string): readonly Entry[] {
  const wanted = withoutCapitals(query)
  return wanted ? entries.filter(({ text }) => text.includes(wanted)) : entries
}
