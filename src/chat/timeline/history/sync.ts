// Keeps an open chat in step with the service. The feed brings what is new; this makes up for a feed that died
// silently. Nothing here is worth a message on screen: whatever fails is tried again at the next tick.
import type { MountedMessenger } from '../../../messaging/index.ts'

const PROBE_MS = 5000
const REFRESH_MS = 120_000
/** A machine that wakes up has its network back a moment later. */
const AWAKE_MS = 1200
const BETWEEN_FORCED_MS = 5000

type Page = {
  isActive(): boolean
  observe(listener: (change: 'active' | 'inactive' | 'focus' | 'online') => void): () => void
}

export function createSync({
  conversationId,
  messenger,
  appState,
  now,
}: {
  conversationId: string
  messenger: Pick<
    MountedMessenger,
    | 'ensureConversationMessages'
    | 'refreshConversationMessages'
    | 'probeConversationMessages'
    | 'observeMessengerRecovery'
  >
  appState: Page
  now: () => number
}) {
  let isOpened = false
  let forcedAt = -Infinity
  const attempt = (work: (conversationId: string) => Promise<void>) =>
    void work(conversationId).catch(() => {})

  function force() {
    if (now() - forcedAt < BETWEEN_FORCED_MS) return
    forcedAt = now()
    attempt(messenger.refreshConversationMessages)
  }

  const whileActive = (work: (conversationId: string) => Promise<void>) => () => {
    if (appState.isActive()) attempt(work)
  }

  /** Runs while the chat is on screen. */
  return function start(): () => void {
    // Opening shows the newest messages. Whoever comes back to an open chat stays where he was.
    if (isOpened) force()
    else attempt(messenger.ensureConversationMessages)
    isOpened = true

    let awake: ReturnType<typeof setTimeout> | undefined
    const probing = setInterval(whileActive(messenger.probeConversationMessages), PROBE_MS)
    const refreshing = setInterval(whileActive(messenger.refreshConversationMessages), REFRESH_MS)
    const stopWatching = appState.observe((change) => {
      if (change !== 'active') return
      clearTimeout(awake)
      awake = setTimeout(force, AWAKE_MS)
    })
    const stopRecovery = messenger.observeMessengerRecovery(() => {
      clearTimeout(awake)
      force()
    })
    return () => {
      clearInterval(probing)
      clearInterval(refreshing)
      clearTimeout(awake)
      stopWatching()
      stopRecovery()
    }
  }
}
