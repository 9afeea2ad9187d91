// What stands in a chat's window although the service hasn't said so since the line was last down: pieces of the
// cache that were shown without a network, and whatever changed meanwhile. From the newest up it is asked for
// again and becomes what the service has.
import { createSharing } from '../../../lib/work/runs.ts'
import type { Cursor, MessageLoading } from '../../backend/messages.ts'
import type { Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import type { Viewport } from './bounds.ts'
import { isPending, mergeFetchedMessages } from './merge.ts'
import type { MessageStates } from './states.ts'

const PAGE = 300
const DEADLINE_MS = 12_000
const LAST_ID = 'ffffffff-ffff-ffff-ffff-ffffffffffff'

export type Doubts = ReturnType<typeof createDoubts>

const cursorOf = ({ createdAt, id }: Cursor): Cursor => ({ createdAt, id })
export const isBefore = (message: Message, { createdAt, id = '' }: Cursor) =>
  message.createdAt < createdAt || (message.createdAt === createdAt && message.id < id)

export function createDoubts({
  chats,
  holds,
  messages,
  states,
  viewport,
  now,
}: {
  chats: Chats
  holds: Holds
  messages: MessageLoading
  states: MessageStates
  viewport: () => Viewport | null
  now: () => number
}) {
  /** By chat: what is older than this is in doubt. A new object each time, so that a later doubt is told apart. */
  const doubts = new Map<string, Cursor>()
  const settling = createSharing<void>()

  /** Where to look next; nothing when all of the window is certain. */
  function nextLook(conversationId: string) {
    const doubt = doubts.get(conversationId)
    const sent = chats.sent(conversationId)
    const last = sent.at(-1)
    if (!doubt || !last || !isBefore(sent[0], doubt)) {
      doubts.delete(conversationId)
      return undefined
    }
    // A window further up ends long before the newest message.
    const before = isBefore(last, doubt) ? { createdAt: last.createdAt, id: LAST_ID } : doubt
    return { doubt, before }
  }

  /** Gives where the doubt begins now. */
  function take(
    conversationId: string,
    page: readonly Message[],
    before: Cursor,
    known: ReadonlySet<string>,
  ) {
    const window = chats.window(conversationId)
    const oldest = page.length === PAGE ? page[0] : undefined
    const isAbove = (message: Message) => !!oldest && !isPending(message) && isBefore(message, oldest)
    const isBelow = (message: Message) => isPending(message) || !isBefore(message, before)
    const [first] = chats.sent(conversationId)
    const merged = mergeFetchedMessages({
      fetched: page.filter((message) => !first || !isBefore(message, first)),
      window,
      holds,
      now: now(),
      keeps: (message) => isAbove(message) || isBelow(message) || !known.has(message.id),
    })
    const above = window.filter(isAbove)
    const isHole = above.length > 0 && !window.some((message) => !isAbove(message) && !isBelow(message))
    if (!isHole) {
      chats.setWindow(conversationId, merged)
      return oldest
    }
    // More than a page is missing: the window keeps the side on which somebody reads.
    const visible = viewport()
    const isRead =
      visible?.conversationId === conversationId && above.some(({ id }) => visible.messageIds.has(id))
    chats.setWindow(
      conversationId,
      merged.filter((message) => isPending(message) || isAbove(message) === isRead),
    )
    chats.setHistory(conversationId, isRead ? { hasLater: true } : { hasEarlier: true })
    return isRead ? oldest : undefined
  }

  async function settle(conversationId: string) {
    const matter = chats.matterOf(conversationId)
    for (let look = nextLook(conversationId); look; look = nextLook(conversationId)) {
      const { doubt, before } = look
      const known = new Set(chats.sent(conversationId).map(({ id }) => id))
      const options = { before, limit: PAGE, deadlineMs: DEADLINE_MS, retries: false }
      const page = await matter.still(messages.loadEncryptedMessages(conversationId, options))
      if (doubts.get(conversationId) !== doubt) continue // the line was down again
      const next = take(conversationId, page, before, known)
      await matter.still(states.reloadMessageReactions(conversationId, page))
      lower(conversationId, doubt, next)
    }
  }

  /** What was loaded since that doubt arose is certain from `oldest` on, or all of it. */
  function lower(conversationId: string, doubt: Cursor | undefined, oldest: Message | undefined) {
    if (!doubt || doubts.get(conversationId) !== doubt) return
    if (!oldest) doubts.delete(conversationId)
    else if (isBefore(oldest, doubt)) doubts.set(conversationId, cursorOf(oldest))
  }

  return {
    /** What is older than the message is in doubt; without one, everything. */
    raise(conversationId: string, before: Cursor = { createdAt: '9999' }) {
      const doubt = doubts.get(conversationId)
      const isFurther = !!doubt && doubt.createdAt > before.createdAt
      doubts.set(conversationId, cursorOf(isFurther ? doubt : before))
    },
    of: (conversationId: string) => doubts.get(conversationId),
    lower,
    settle: (conversationId: string) => settling(conversationId, () => settle(conversationId)),
    forget: (conversationId: string) => void doubts.delete(conversationId),
  }
}
