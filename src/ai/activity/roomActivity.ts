// What the Brain does in all rooms of whoever is signed in, for the lists of chats.
import { createStore } from 'zustand/vanilla'
import type { Messenger } from '../../messaging/index.ts'
import type { AppState } from '../../service/surroundings.ts'
import type { AiPlatformRepository, RoomActivitySnapshot } from '../data/index.ts'

export type RoomActivity = ReturnType<typeof createRoomActivity>

/**
 * Keeps at most one watch open, for the current actor and their AI rooms, and replaces it when
 * either changes.
 */
export function createRoomActivity({
  platform,
  messenger,
  appState,
}: {
  platform: Pick<AiPlatformRepository, 'watchRoomTaskActivity'>
  messenger: Pick<Messenger, 'store'>
  appState: Pick<AppState, 'isActive' | 'observe'>
}) {
  const store = createStore<{ snapshot: RoomActivitySnapshot | null }>(() => ({ snapshot: null }))
  // Actor and rooms of the latest watch. Nobody signed in and no rooms also give '', so `follow`
  // then has nothing to do.
  let watched = ''
  let watch: ReturnType<AiPlatformRepository['watchRoomTaskActivity']> | undefined
  let isStarted = false

  function follow() {
    const { actorId, conversations } = messenger.store.getState()
    // Sorted so that a mere reordering of the chats changes nothing: ai-b, chat, ai-a for anna
    // becomes "anna,ai-a,ai-b".
    const rooms = conversations.flatMap(({ id, aiRoom }) => (aiRoom ? id : [])).toSorted()
    const wanted = [actorId, ...rooms].join()
    if (wanted === watched) return
    watched = wanted
    watch?.dispose()
    watch = undefined
    // When only the rooms change, the old snapshot stays until the new watch tells something;
    // another person's goes at once.
    if (store.getState().snapshot?.actorId !== actorId) store.setState({ snapshot: null })
    if (!actorId || !rooms.length) return
    watch = platform.watchRoomTaskActivity(actorId, rooms, (snapshot) => {
      // Each watch remembers its own `wanted`, so one that was replaced can't overwrite newer
      // news.
      if (wanted === watched) store.setState({ snapshot })
    })
    // The observer below reports only changes, so a watch opened in the background has to be told
    // here.
    if (!appState.isActive()) watch.setActive(false)
  }

  return {
    store,

    /** From the first line that shows it: lists come and go, and are never long without one. */
    start() {
      if (isStarted) return
      isStarted = true
      messenger.store.subscribe((next, before) => {
        // Skips changes to the rest of the messenger's state without sorting the rooms again.
        if (next.conversations !== before.conversations || next.actorId !== before.actorId) follow()
      })
      appState.observe((change) => {
        if (change === 'active' || change === 'inactive') watch?.setActive(change === 'active')
      })
      // The subscription hears only later changes; this takes in what is there already.
      follow()
    },
  }
}
