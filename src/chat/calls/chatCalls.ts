// The calls of an open chat: they stand among its messages, can be begun again, and hidden from one's own history.
import { createStore } from 'zustand/vanilla'

import type { CallHistoryEntry } from '../../calls/history/entries.ts'
import type { CallHistories } from '../../calls/history/index.ts'
import type { CallMediaKind, Calls, LoadCallHistories } from '../../calls/index.ts'
import { i18n } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { hapticWarning } from '../../ui/index.ts'
import type { Playing } from '../media/playing.ts'

/**
 * The last two fields work together: while deleting is true, askToDelete and keep change nothing,
 * so the staged ids can't be swapped under a running deletion.
 */
type State = {
  /** The newest first. */
  items: readonly CallHistoryEntry[]
  /** Waiting for a yes or no. */
  toDelete: readonly string[]
  deleting: boolean
}

const failures: Record<CallMediaKind, Record<'direct' | 'group', string>> = {
  audio: { direct: 'Не удалось позвонить', group: 'Не удалось начать конференцию' },
  video: { direct: 'Не удалось начать видеозвонок', group: 'Не удалось начать групповое видео' },
}

export function createChatCalls({
  conversationId,
  userId,
  conversation,
  engine,
  loadHistories,
  playing,
  callsChanged,
  callsDeleted,
  showAlert,
}: {
  conversationId: string
  userId: string
  /**
   * A function, so that the type and the retention time are read at the moment they are needed,
   * not when the chat was opened.
   */
  conversation: () => Conversation | undefined
  engine: Pick<Calls, 'store' | 'startCall' | 'nativeCallsAvailable'>
  loadHistories: LoadCallHistories | null
  playing: Pick<Playing, 'waitFor'>
  callsChanged: (items: readonly CallHistoryEntry[]) => void
  callsDeleted: () => void
  showAlert: (title: string, message?: string) => void
}) {
  const store = createStore<State>(() => ({ items: [], toDelete: [], deleting: false }))
  // Empty until the histories have loaded for a chat on screen; up to then reader() gives
  // undefined, and loadEarlier and refresh do nothing.
  let histories: CallHistories | undefined
  const reader = () => histories?.readerOf(userId, conversationId)
  const isInCall = () => !['idle', 'ended'].includes(engine.store.getState().phase)

  // A failed call is caught here and shown as an alert worded for its media and kind of chat, so
  // callers need no catch of their own.
  async function start(mediaKind: CallMediaKind) {
    try {
      await engine.startCall(conversationId, mediaKind)
    } catch (error) {
      const kind = conversation()?.type === 'group' ? 'group' : 'direct'
      showAlert(failures[mediaKind][kind], errorText(error, 'Повторите попытку позже'))
    }
  }

  /** Nothing in the chat sounds or records beside a call. */
  function keepQuiet(): () => void {
    let done: (() => void) | undefined
    function look() {
      // This runs at each change of the engine's store. The ??= asks playing to wait once per
      // call, and keeps the release for when the call is over.
      if (isInCall()) done ??= playing.waitFor('call')
      else {
        done?.()
        done = undefined
      }
    }
    // A call may already be on when the chat comes on screen, and the subscription tells of later
    // changes alone.
    look()
    const stop = engine.store.subscribe(look)
    return () => {
      stop()
      done?.()
    }
  }

  function follow(): () => void {
    const ends: (() => void)[] = []
    let isOver = false
    void loadHistories?.().then((loaded) => {
      // The histories may arrive after the chat has left the screen; subscriptions made then would
      // have nobody to end them.
      if (isOver) return
      histories = loaded
      const { store: history } = loaded.readerOf(userId, conversationId)
      const take = () => {
        const { items } = history.getState()
        // The history's state can change while its items stay the same array; then there is
        // nothing to pass on.
        if (items === store.getState().items) return
        store.setState({ items })
        callsChanged(items)
      }
      take()
      ends.push(
        history.subscribe(take),
        loaded.follow(userId, conversationId, () => conversation()?.retentionMinutes),
      )
    })
    // The list of ends is read when this runs, so it includes the subscriptions that were made
    // after loading.
    return () => {
      isOver = true
      ends.forEach((end) => end())
    }
  }

  return {
    store,
    start,
    /** From a card of the history: while a call is on, a press does nothing. */
    callBack: async (mediaKind: CallMediaKind) => {
      if (engine.nativeCallsAvailable && !isInCall()) await start(mediaKind)
    },

    /** Runs while the chat is on screen. */
    show(): () => void {
      const ends = [keepQuiet(), follow()]
      return () => ends.forEach((end) => end())
    },
    loadEarlier: () => void reader()?.older(),
    refresh: () => void reader()?.refresh(),

    askToDelete(ids: readonly string[]) {
      if (!store.getState().deleting) store.setState({ toDelete: ids })
    },
    keep() {
      if (!store.getState().deleting) store.setState({ toDelete: [] })
    },
    async deleteAsked() {
      const { toDelete, deleting } = store.getState()
      if (!toDelete.length || deleting) return
      store.setState({ deleting: true })
      try {
        await histories!.remove(userId, conversationId, toDelete)
        // Cleared on success alone: after a failure the ids stay staged, the sheet stays open, and
        // the same deletion can be tried again.
        store.setState({ toDelete: [] })
        callsDeleted()
        hapticWarning()
      } catch {
        showAlert(i18n.t('common.error'), i18n.t('callHistory.deleteError'))
      } finally {
        // Released on both ways out; left at true, it would shut askToDelete, keep and deleteAsked
        // for good.
        store.setState({ deleting: false })
      }
    },
  }
}
