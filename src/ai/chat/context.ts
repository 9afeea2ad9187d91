/*
 * Turns the messages of a room into the items a model reads, and shortens them when they are too
 * long together. Each message becomes an item with role, sender and text, along with its
 * attachment and the message it answers. If the total passes the limit, compact keeps the
 * beginning and the end and folds the middle into one item.
 */
import type { AssistantContextItem } from '../../../supabase/functions/_brain/rules/wire.ts'
import type { GroupMember, Message } from '../../messaging/index.ts'

const MOST_CHARACTERS = 240_000
const FIRST = 24
const LAST = 220
const SUMMARY_LINE = 240
const SUMMARY = 18_000
const NOBODY = 'Participant'

type People = {
  userId: string
  userName: string
  members: readonly Pick<GroupMember, 'id' | 'displayName'>[]
}

/**
 * Empty text falls through to the caption, and an empty caption to the kind, such as [image], so
 * an item always has words.
 */
const textOf = ({ plaintext, attachment, kind }: Message) => plaintext || attachment?.caption || `[${kind}]`
const nameOf = (id: string, { members }: People) =>
  members.find((member) => member.id === id)?.displayName ?? NOBODY

/** What was said in the room, as a model gets to read it. */
export function buildAssistantContext(messages: readonly Message[], people: People): AssistantContextItem[] {
  // Made from all messages, before those in progress are filtered out, so a reply to one of them
  // still finds its target.
  const byId = new Map(messages.map((message) => [message.id, message]))
  const items = messages
    .filter((message) => !message.agentActivity)
    .map((message) => itemOf(message, byId, people))
  // Quoted replies count too, as their text is sent again. Names and attachment data don't.
  const length = items.reduce(
    (sum, { text, replyTarget }) => sum + text.length + (replyTarget?.text.length ?? 0),
    0,
  )
  return length <= MOST_CHARACTERS ? items : compact(items)
}

function itemOf(message: Message, byId: ReadonlyMap<string, Message>, people: People): AssistantContextItem {
  const { id, senderId, replyToId, agent, attachment } = message
  const isOwn = senderId === people.userId || senderId === 'me'
  const target = replyToId ? byId.get(replyToId) : undefined
  return {
    role: agent ? 'assistant' : 'user',
    sender: agent?.name ?? (isOwn ? people.userName : nameOf(senderId, people)),
    text: textOf(message),
    id,
    senderId,
    ...(replyToId && { replyToId }),
    ...(attachment && { attachment: attachmentOf(attachment) }),
    ...(target && { replyTarget: replyTargetOf(target, people) }),
  }
}

export const replyTargetOf = (target: Message, people: People) => ({
  id: target.id,
  sender: target.agent?.name ?? nameOf(target.senderId, people),
  text: textOf(target),
})

function attachmentOf(attachment: NonNullable<Message['attachment']>) {
  const { kind, mimeType, fileName, caption, durationMs, width, height, size, hasAudio } = attachment
  const known = { fileName, caption: caption || undefined, durationMs, width, height, size, hasAudio }
  // Drops what is unknown but keeps 0 and false, which say something: a video without sound stays
  // marked as such.
  const given = Object.entries(known).filter(([, value]) => value !== undefined)
  return { kind, mimeType, ...(Object.fromEntries(given) as Partial<typeof known>) }
}

/** How it began and how it stands now in full, what lies between in a line each. */
function compact(items: AssistantContextItem[]): AssistantContextItem[] {
  const first = items.slice(0, FIRST)
  // The beginning is cut off before the end is taken, so no message lands in both, however few
  // there are.
  const last = items.slice(FIRST).slice(-LAST)
  const between = items.slice(FIRST, items.length - last.length)
  const lines = between.map(({ sender, text }) => `${sender}: ${text.slice(0, SUMMARY_LINE)}`)
  // Each line holds at most 240 characters of its message, and the joined lines are cut at 18,000.
  // 56 long messages from a sender with a four-letter name take 13,831 and fit.
  const text = `[Earlier room context compacted; ${between.length} messages remain represented below]\n${lines.join('\n').slice(0, SUMMARY)}`
  return [...first, { role: 'assistant', sender: 'Talvek context', text }, ...last]
}
