// Moves a chat's window through its history: up, down, to its end, or to one message anywhere.
import { inBackground } from '../../../lib/work/matter.ts'
import { createSharing } from '../../../lib/work/runs.ts'
import type { MessageLoading, PageOptions } from '../../backend/messages.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Message, MessageReaction } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import { boundedHistoryWindow, type Viewport } from './bounds.ts'
import type { CurrentWindows } from './current.ts'
import type { Doubts } from './doubts.ts'
import { byTime, isPending, mergeFetchedMessages } from './merge.ts'
import type { MessageStates } from './states.ts'

const DEADLINE_MS = 12_000
const EARLIER = 300
const LATER = 80
const NEWEST = 120
/** On each side of a message that was jumped to. */
const AROUND = 60
/**
 * Together with EARLIER this caps a full read at 100 × 300 = 30,000 loaded messages.
 */
const MAX_PAGES = 100

/**
 * A move loads first and touches the window only afterwards, once it has made sure that the chat
 * still matters and, when it joins a page, that the place it continues is still there. The window
 * is set before the history flags, which describe what was just put there.
 */
export function createWindowMoves({
  chats,
  holds,
  doubts,
  messages,
  states,
  current,
  loadReactions,
  cache,
  now,
}: {
  chats: Chats
  holds: Holds
  doubts: Doubts
  messages: MessageLoading
  states: MessageStates
  current: CurrentWindows
  loadReactions: (messageIds: readonly string[]) => Promise<ReadonlyMap<string, MessageReaction[]>>
  cache: () => LocalCache | null
  now: () => number
}) {
  // Stays null until a view reports what is on screen. Until then a long window is cut to its
  // newest messages.
  let viewport: Viewport | null = null
  // Shared by all chats, so a jump in one chat also ends a slower one in another.
  let newestJump = 0
  // Up and down are shared separately, so both may be loading for one chat at once. `extend` copes
  // with that by comparing the window before it writes.
  const earlier = createSharing<void>()
  const later = createSharing<void>()

  const load = (conversationId: string, lateMessage: string, options: PageOptions) =>
    messages.loadEncryptedMessages(conversationId, { deadlineMs: DEADLINE_MS, lateMessage, ...options })

  /** What leaves the window must be found on this computer later. */
  async function remember(conversationId: string, window: readonly Message[]) {
    // A failed write is swallowed: it must not stop the move that waits for it.
    await cache()
      ?.persist([], { [conversationId]: window })
      .catch(() => {})
  }

  /** Joins a page to the window that it continues. Nothing when `edge`, from where it was loaded, has gone. */
  async function extend(conversationId: string, edge: Message, page: readonly Message[]) {
    const matter = chats.matterOf(conversationId)
    // Writing to the cache takes time, and the window may change meanwhile. Then the merge is made
    // again from the new window, as storing the old result would undo that change.
    for (;;) {
      const window = chats.window(conversationId)
      // After a jump or a deletion the page would no longer touch the window, and joining it would
      // leave an unseen gap.
      if (!window.some(({ id }) => id === edge.id)) return null
      const merged = mergeFetchedMessages({ fetched: page, window, holds, now: now(), keeps: () => true })
      // The merge comes in no order, but the cut goes by position, so it is sorted first. With 900
      // sent messages and the first visible one at 320, the cut starts at min(300, 320 - 150) =
      // 170: 170 go at the top and 130 at the bottom, and both flags become true.
      const cut = boundedHistoryWindow(conversationId, merged.toSorted(byTime), viewport)
      if (cut.hasEarlier || cut.hasLater) await matter.still(remember(conversationId, merged))
      if (chats.window(conversationId) !== window) continue
      chats.setWindow(conversationId, cut.messages)
      return cut
    }
  }

  // Nobody waits for these answers. If the reactions fail, the whole window is put in doubt, so
  // that the next settling loads it again.
  function loadStates(conversationId: string, loaded: readonly Message[]) {
    inBackground(states.refreshDeliveryStates(conversationId, loaded))
    // Without them the messages would stand there as if nobody had answered with a sign.
    states.reloadMessageReactions(conversationId, loaded).catch(() => doubts.raise(conversationId))
  }

  async function loadEarlier(conversationId: string) {
    const matter = chats.matterOf(conversationId)
    const first = chats.window(conversationId).find((message) => !isPending(message))
    if (!first || !chats.history(conversationId).hasEarlier) return
    // Read before the service is asked, because whether anything is stored decides if the request
    // may retry and if its failure can be borne.
    const stored = await cache()
      ?.page(conversationId, first, EARLIER)
      .catch(() => [])
    let page: readonly Message[]
    let isLast = false
    try {
      page = await load(conversationId, 'Предыдущие сообщения загружаются слишком долго', {
        before: first,
        limit: EARLIER,
        retries: !stored?.length, // nobody waits for a lost network to read what is on this computer
      })
      // Only a short page from the service proves that the history begins here. A short page from
      // the cache leaves this false, so one can go on asking.
      isLast = page.length < EARLIER
    } catch (error) {
      if (!stored?.length) throw error
      page = stored
    }
    matter.check()
    const cut = await extend(conversationId, first, page)
    if (!cut) return
    // The cache may lack any part of the history, and hold what was deleted since.
    if (page === stored) doubts.raise(conversationId, first)
    else inBackground(doubts.settle(conversationId))
    // A page on top brings the window no nearer to the newest message, so an earlier `hasLater`
    // stays. The cut may also set it by dropping messages at the bottom.
    const { hasLater } = chats.history(conversationId)
    chats.setHistory(conversationId, {
      hasEarlier: !isLast || cut.hasEarlier,
      hasLater: hasLater || cut.hasLater,
    })
    loadStates(conversationId, page)
  }

  async function loadLater(conversationId: string) {
    const matter = chats.matterOf(conversationId)
    const last = chats.window(conversationId).findLast((message) => !isPending(message))
    if (!last || !chats.history(conversationId).hasLater) return
    // One more than is shown: 81 found means that more follow, while exactly 80 means the end,
    // without another request.
    const found = await matter.still(
      load(conversationId, 'Later messages timed out', { after: last, limit: LATER + 1 }),
    )
    const page = found.slice(0, LATER)
    const cut = await extend(conversationId, last, page)
    if (!cut) return
    const { hasEarlier } = chats.history(conversationId)
    const hasLater = found.length > LATER || cut.hasLater
    chats.setHistory(conversationId, { hasEarlier: hasEarlier || cut.hasEarlier, hasLater })
    // An empty page means that `last` was the newest already. `hasLater` is false by now, so the
    // refresh this starts joins the newest page instead of only updating copies.
    if (!hasLater) inBackground(current.reachedEnd(conversationId, page.at(-1) ?? last))
    loadStates(conversationId, page)
  }

  return {
    /** Tells which messages of the open chat are on screen: a long window is cut around them. */
    setHistoryViewport(conversationId: string, visibleMessageIds: readonly string[]) {
      viewport = { conversationId, messageIds: new Set(visibleMessageIds) }
    },
    viewport: () => viewport,

    loadEarlierConversationMessages: (conversationId: string) =>
      earlier(conversationId, () => loadEarlier(conversationId)),
    loadLaterConversationMessages: (conversationId: string) =>
      later(conversationId, () => loadLater(conversationId)),

    async showLatestConversationMessages(conversationId: string) {
      if (!chats.history(conversationId).hasLater) return
      const matter = chats.matterOf(conversationId)
      const remembered = await cache()
        ?.page(conversationId, undefined, NEWEST)
        .catch(() => [])
      const page = remembered?.length
        ? remembered
        : await load(conversationId, 'Latest messages timed out', { limit: NEWEST })
      matter.check()
      if (!page.length) return
      const shown = new Set(page.map(({ id }) => id))
      // A message that still waits here may already be on the page as sent, and would otherwise
      // stand there twice.
      const pending = chats
        .window(conversationId)
        .filter((message) => isPending(message) && !shown.has(message.id))
      // What was known of the old window's reach and doubts doesn't hold for the new one. Without
      // a reach, the refresh below lets a full page replace older remembered messages instead of
      // assuming that they join.
      current.forget(conversationId)
      chats.setWindow(conversationId, [...page, ...pending])
      // Whether a remembered page goes back to the beginning isn't known yet; the refresh corrects
      // `hasEarlier`.
      chats.setHistory(conversationId, { ready: true, hasEarlier: true, hasLater: false })
      inBackground(current.refreshConversationMessages(conversationId))
    },

    /** False when the message is gone or a later jump took over. */
    async showConversationMessage(conversationId: string, messageId: string, isCurrent = () => true) {
      // Counted even when the message is already in the window, so that an older jump still
      // loading can't move the window away afterwards.
      const jump = ++newestJump
      if (chats.message(conversationId, messageId)) return true
      const matter = chats.matterOf(conversationId).and(() => jump === newestJump && isCurrent())
      const late = 'Message lookup timed out'
      const message = await messages.loadEncryptedMessageById(conversationId, messageId, DEADLINE_MS, late)
      if (!matter.current || !message || holds.deleted.has(messageId)) return false
      const [before, after] = await Promise.all([
        load(conversationId, late, { before: message, limit: AROUND }),
        load(conversationId, late, { after: message, limit: AROUND }),
      ])
      if (!matter.current) return false
      await remember(conversationId, chats.window(conversationId))
      // Asked again after each wait: storing the old window gives time for another jump or for the
      // message to be deleted.
      if (!matter.current || holds.deleted.has(messageId)) return false

      const fetched = [...before, message, ...after]
      const pending = chats.window(conversationId).filter(isPending)
      current.forget(conversationId)
      chats.setWindow(conversationId, mergeFetchedMessages({ fetched, window: pending, holds, now: now() }))
      // A full side of 60 is taken to have more behind it. If it has none, the next load in that
      // direction finds nothing and clears the flag.
      chats.setHistory(conversationId, {
        ready: true,
        hasEarlier: before.length === AROUND,
        hasLater: after.length === AROUND,
      })
      if (after.length < AROUND) inBackground(current.reachedEnd(conversationId, after.at(-1) ?? message))
      loadStates(conversationId, fetched)
      return true
    },

    async loadAllConversationMessages(conversationId: string): Promise<Message[]> {
      const { ready, hasEarlier, hasLater } = chats.history(conversationId)
      if (ready && !hasEarlier && !hasLater) return [...chats.window(conversationId)].toSorted(byTime)
      const matter = chats.matterOf(conversationId)
      const all = new Map<string, Message>()
      let before: Message | undefined
      // Pages go from the newest back: each starts before the oldest message of the last one,
      // which stands first on its page. A short page ends the walk.
      for (let pages = 0; pages < MAX_PAGES; pages += 1) {
        const page = await messages.loadEncryptedMessages(conversationId, { before, limit: EARLIER })
        if (!matter.current) return []
        for (const message of page) all.set(message.id, message)
        if (page.length < EARLIER) break
        before = page[0]
      }
      const reactions = await loadReactions([...all.keys()])
      if (!matter.current) return []
      for (const [id, message] of all)
        all.set(id, { ...message, reactions: reactions.get(id) ?? message.reactions })
      // The window's copies go in last and win, which also brings in what is still being sent. The
      // window itself stays as it is.
      for (const message of chats.window(conversationId)) all.set(message.id, message)
      return [...all.values()].toSorted(byTime)
    },
  }
}
