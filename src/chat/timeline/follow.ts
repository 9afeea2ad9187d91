// Where the reader stands in a chat, and everything that may take him elsewhere: a jump, a search hit, the way back
// to the newest message. What he looks at moves for nothing else.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import type { Message, MessengerActions } from '../../messaging/index.ts'

const HIGHLIGHT_MS = 2500

/** Where the list has to go next. A new object each time, also for the same place. */
export type Target = { to: 'newest' } | { to: 'message'; id: string; highlight?: true; atOnce?: true }

type State = {
  /** The newest loaded message is in view: the list follows. */
  atNewest: boolean
  /** Messages of others that came in below what is in view. */
  unseen: number
  target: Target | null
  /** Where a jump has led, for a moment. */
  highlighted: string | null
}

export function createFollow({
  conversationId,
  userId,
  messenger,
  isShifted,
  isShown,
  endSearch,
  showAlert,
}: {
  conversationId: string
  userId: string
  messenger: Pick<MessengerActions, 'showConversationMessage' | 'showLatestConversationMessages'>
  /** The loaded messages end before the newest one. */
  isShifted: () => boolean
  isShown: () => boolean
  /** Whoever goes elsewhere has found what he looked for, or given up. */
  endSearch: () => void
  showAlert: (title: string, message: string) => void
}) {
  const store = createStore<State>(() => ({ atNewest: true, unseen: 0, target: null, highlighted: null }))
  let window: readonly Message[] = []
  let waiting: ReadonlySet<string> | undefined
  /** What came later was not seen. */
  let seenUntil = ''
  let newestJump = 0
  let fading: ReturnType<typeof setTimeout> | undefined

  /** What still waits stands last, with the time at which it was written: it says nothing about the others. */
  const newestTime = () => window.findLast((message) => !isWaiting(message))?.createdAt ?? ''

  function count() {
    const { atNewest, unseen: before } = store.getState()
    if (atNewest) seenUntil = newestTime()
    const isUnseen = ({ createdAt, senderId, agentActivity }: Message) =>
      createdAt > seenUntil && senderId !== userId && !agentActivity
    const unseen = atNewest ? 0 : window.filter(isUnseen).length
    if (unseen !== before) store.setState({ unseen })
  }

  function goTo(target: Target) {
    clearTimeout(fading)
    store.setState({ target, highlighted: null })
  }

  function moved(atNewest: boolean) {
    if (atNewest === store.getState().atNewest) return
    if (!atNewest) seenUntil = newestTime()
    store.setState({ atNewest })
    count()
  }

  async function jumpToLatest() {
    const jump = ++newestJump
    endSearch()
    const wasShifted = isShifted()
    if (!store.getState().atNewest || wasShifted) goTo({ to: 'newest' })
    if (!wasShifted) return
    await messenger.showLatestConversationMessages(conversationId).catch(() => {})
    if (jump === newestJump && isShown()) goTo({ to: 'newest' })
  }

  return {
    store,

    messagesChanged(messages: readonly Message[]) {
      window = messages
      count()
      const before = waiting
      // Whatever somebody sends, he wants to see it. What agents write in his name comes unasked.
      waiting = new Set(messages.filter((one) => isWaiting(one) && !one.agent).map(({ id }) => id))
      if (before && [...waiting].some((id) => !before.has(id))) void jumpToLatest()
    },

    /** Told by the list whenever it was moved. */
    moved,

    /** To a loaded message. */
    show: (id: string) => goTo({ to: 'message', id }),

    /** To where a list that was taken away had stood. */
    standAt: (id: string) => goTo({ to: 'message', id, atOnce: true }),

    /** To the end of the whole history, wherever the window stands. */
    jumpToLatest,

    /** To one message anywhere in the history. */
    async jumpToMessage(id: string) {
      const jump = ++newestJump
      endSearch()
      const isCurrent = () => jump === newestJump && isShown()
      const { t } = i18n
      try {
        const found = await messenger.showConversationMessage(conversationId, id, isCurrent)
        if (!isCurrent()) return
        if (found) goTo({ to: 'message', id, highlight: true })
        else showAlert(t('common.error'), t('chatNavigation.unavailable'))
      } catch {
        if (isCurrent()) showAlert(t('common.error'), t('chatNavigation.loadError'))
      }
    },

    /** The list stands where it was sent. */
    arrived(target: Target) {
      if (store.getState().target !== target) return
      const highlighted = target.to === 'message' && target.highlight ? target.id : null
      store.setState({ target: null, highlighted })
      if (target.to === 'newest' && !isShifted()) moved(true)
      if (highlighted) fading = setTimeout(() => store.setState({ highlighted: null }), HIGHLIGHT_MS)
    },
  }
}

const isWaiting = ({ status }: Message) => status === 'sending' || status === 'failed'
