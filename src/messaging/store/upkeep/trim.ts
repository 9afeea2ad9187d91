// Keeps memory small: only the open chat and the newest ones keep their windows.
import type { LocalCache } from '../../cache/index.ts'
import type { Notices } from '../../environment.ts'
import type { Chats } from '../chats.ts'
import { boundedHistoryWindow, type Viewport } from '../windows/bounds.ts'
import type { CurrentWindows } from '../windows/current.ts'

const KEPT_CHATS = 10
const KEPT_MESSAGES = 80

export function createTrim({
  chats,
  current,
  viewport,
  notices,
  cache,
  persist,
}: {
  chats: Chats
  current: CurrentWindows
  viewport: () => Viewport | null
  notices: Notices
  cache: () => LocalCache | null
  /** Writes every window as it stands: what is dropped must be found again. */
  persist: () => Promise<void>
}) {
  return async function trim() {
    const open = notices.activeConversation()
    const newest = chats.get().conversations.map(({ id }) => id)
    const kept = new Set([...(open ? [open] : []), ...newest].slice(0, KEPT_CHATS))
    const isLong = (id: string) => id !== open && chats.sent(id).length > KEPT_MESSAGES
    const before = chats.get().messages
    const dropped = Object.keys(before).filter((id) => !kept.has(id))
    const shortened = [...kept].filter(isLong)
    const bounded = open ? boundedHistoryWindow(open, chats.window(open), viewport()) : null
    const isBounded = !!bounded && (bounded.hasEarlier || bounded.hasLater)
    // Without a cache there is no other place where unsent messages stand.
    if (!cache() || (!dropped.length && !shortened.length && !isBounded)) return
    await persist()
    if (chats.get().messages !== before) return // the next round

    for (const id of dropped) current.forget(id)
    chats.dropWindows(dropped)
    for (const id of shortened) {
      chats.setWindow(id, boundedHistoryWindow(id, chats.window(id), null, KEPT_MESSAGES).messages)
      chats.setHistory(id, { hasEarlier: true })
    }
    if (!open || !bounded || !isBounded) return
    chats.setWindow(open, bounded.messages)
    const { hasEarlier, hasLater } = chats.history(open)
    chats.setHistory(open, {
      hasEarlier: hasEarlier || bounded.hasEarlier,
      hasLater: hasLater || bounded.hasLater,
    })
  }
}
