// Everything that runs by itself while somebody is signed in.
import type { StoreApi } from 'zustand/vanilla'

import { every } from '../../../lib/work/every.ts'
import { firstPictureDrawn } from '../../../lib/work/firstPicture.ts'
import { inBackground, type Matter } from '../../../lib/work/matter.ts'
import type { AppState } from '../../../service/surroundings.ts'
import type { ConversationList } from '../../backend/conversationList.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import type { CacheSessions, LocalCache } from '../../cache/index.ts'
import type { Notices } from '../../environment.ts'
import type { ConversationKeys } from '../../keys/index.ts'
import type { Outbox } from '../../outbox/index.ts'
import type { Attachment, MessengerState } from '../../types.ts'
import { sortConversations, type Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import type { Incoming } from '../incoming.ts'
import type { ListRefresh } from '../list/refresh.ts'
import type { Purge } from '../purge.ts'
import { repairAlbums } from '../windows/albums.ts'
import type { Viewport } from '../windows/bounds.ts'
import type { CurrentWindows } from '../windows/current.ts'
import { createExpirySweep } from './expiry.ts'
import { watchKeyRepair } from './keyRepair.ts'
import { createMembershipPoll } from './membership.ts'
import { followOutbox } from './outboxReports.ts'
import { keepPersisted } from './persist.ts'
import { createPresenceSweep } from './presence.ts'
import { createTrim } from './trim.ts'

const SECOND = 1000
/** As many chats as one is likely to open next. */
const PREPARED_CHATS = 10

/**
 * Starts all the work at once and returns the one handle that ends it. The session is handed on
 * whole, and each part takes from it what it needs.
 */
export function startUpkeep(session: {
  store: StoreApi<MessengerState>
  chats: Chats
  holds: Holds
  matter: Matter
  messages: MessageLoading
  conversations: ConversationList
  current: CurrentWindows
  incoming: Incoming
  list: ListRefresh
  outbox: Outbox
  purge: Purge
  caches: CacheSessions
  cache: () => LocalCache | null
  viewport: () => Viewport | null
  keys: ConversationKeys
  appState: AppState
  notices: Notices
  userId: string
  now: () => number
}) {
  const { chats, matter, current, incoming, list, caches, cache, appState, userId } = session
  // A round that falls due while the app is inactive is skipped, not made up for: the next one
  // comes at its usual time.
  const whileActive = (work: () => Promise<unknown> | void) => () =>
    appState.isActive() ? work() : undefined
  const persisted = keepPersisted(session)
  // Trimming writes through the same function as the regular saving, so both share one memory of
  // what is already written and trimming doesn't write it twice.
  const trim = createTrim({ ...session, persist: persisted.persist })
  const poll = createMembershipPoll(session)
  const sweepPresence = createPresenceSweep(session)
  const keyRepair = watchKeyRepair(session)

  /** The list as it was left, before anything is asked of the service. */
  async function begin() {
    const open = await matter.still(caches.selectLocalCacheActor(userId))
    // Having no cache, or failing to read the list from it, counts as an empty list: the start
    // goes on to ask the service.
    const rows = await matter.still(open?.conversations().catch(() => []) ?? [])
    // Rows from the cache are older than anything that arrived during the wait, so they go in only
    // while the list is still empty. Presence is swept before loading ends, since people saved as
    // online may be long gone.
    if (rows.length && !chats.get().conversations.length) {
      chats.setList(sortConversations(rows))
      sweepPresence()
      chats.set({ loading: false })
    }
    if (!rows.length) firstPictureDrawn() // there is nothing to see without it
    // Not awaited, so that preparing the chats below doesn't depend on how fast the service
    // answers. They are prepared one after another, from the list as it stands now.
    inBackground(list.refresh())
    for (const { id } of chats.get().conversations.slice(0, PREPARED_CHATS)) {
      await matter.still(current.showRemembered(id))
    }
  }

  // Each entry is started here and leaves behind the function that ends it. The listeners stand
  // before begin() runs, so they also see the changes it makes.
  const stops = [
    persisted.stop,
    keyRepair.stop,
    followOutbox(session),
    repairAlbums({
      ...session,
      // A photo loaded for an album takes the way of incoming messages; the repair doesn't put it
      // into the window itself.
      found: (message) => incoming.upsertMessengerMessage(message, false),
    }),
    caches.observeCacheEvictions((uri) => forgetFiles(chats, (other) => other === uri)),
    caches.observeCacheEnds(() => forgetFiles(chats, (uri) => uri.startsWith('ruvo-media:'))),
    every(5 * SECOND, createExpirySweep(session)),
    every(15 * SECOND, async () => {
      // Expired records go first, then memory is trimmed. When the first step fails, trimming
      // waits for the next round.
      await cache()?.expire()
      await trim()
    }),
    every(30 * SECOND, whileActive(poll)),
    every(30 * SECOND, sweepPresence),
    every(60 * SECOND, whileActive(list.scheduleConversationListRefresh)),
  ]
  inBackground(begin())

  return {
    keysMissing: keyRepair.keysMissing,
    recovered: keyRepair.recovered,
    stop: () => stops.forEach((stop) => stop()),
  }
}

/** Whoever shows these files must ask for them again. */
function forgetFiles(chats: Chats, isGone: (uri: string) => boolean) {
  // An attachment and its soundtrack each have a file of their own, and one may be gone without
  // the other. If only the soundtrack was evicted, the picture keeps its localUri and just the
  // soundtrack loses it.
  const isLost = (file?: { localUri?: string }) => !!file?.localUri && isGone(file.localUri)
  const without = <T extends { localUri?: string }>(file: T): T =>
    isLost(file) ? { ...file, localUri: undefined } : file
  const forget = (attachment: Attachment) => {
    const { soundtrack } = attachment
    return without({ ...attachment, soundtrack: soundtrack && without(soundtrack) })
  }
  for (const [id, window] of Object.entries(chats.get().messages)) {
    // Windows that lost nothing keep their object, so they are neither redrawn nor looked through
    // again for saving.
    if (!window.some(({ attachment: file }) => isLost(file) || isLost(file?.soundtrack))) continue
    chats.setWindow(
      id,
      window.map((message) =>
        message.attachment ? { ...message, attachment: forget(message.attachment) } : message,
      ),
    )
  }
}
