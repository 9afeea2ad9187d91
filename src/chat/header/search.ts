// Finds words among the loaded messages of an open chat, the newest first.
import { createStore } from 'zustand/vanilla'

import { callHistoryLabelKey, timeKey, type CallHistoryEntry } from '../../calls/history/entries.ts'
import { i18n } from '../../i18n/index.ts'
import type { Message } from '../../messaging/index.ts'
import type { Layers } from '../layers.ts'
import { groupImageAlbums } from '../timeline/rows/albums.ts'
import { standIn } from '../timeline/rows/calls.ts'

type State = {
  open: boolean
  query: string
  /** Ids of the messages that match, newest first. */
  hits: readonly string[]
  /** Which of them is looked at. */
  index: number
}

const CLOSED: State = { open: false, query: '', hits: [], index: 0 }

const byTime = (a: Message, b: Message) => timeKey(b.createdAt) - timeKey(a.createdAt)

export type Search = ReturnType<typeof createSearch>

export function createSearch({
  layers,
  show,
  shownCalls = () => [],
}: {
  layers: Layers
  show: (messageId: string) => void
  /** Those that stand among the loaded messages. */
  shownCalls?: () => readonly CallHistoryEntry[]
}) {
  const store = createStore<State>(() => CLOSED)
  let window: readonly Message[] = []

  const close = () => store.setState(CLOSED)
  layers.add('search', { isOpen: () => store.getState().open, close })

  function find(query: string): readonly string[] {
    const wanted = lower(query.trim())
    if (!wanted) return []
    const matches = (message: Message) => lower(searchedText(message)).includes(wanted)
    // An album is looked at as a whole, so it is found once.
    const { rows, groups } = groupImageAlbums(window.toReversed())
    const found = rows.filter((message) => (groups.get(message.id) ?? [message]).some(matches))
    const calls = shownCalls().filter((call) =>
      lower(i18n.t(callHistoryLabelKey(call.direction, call.outcome, call.mediaKind))).includes(wanted),
    )
    return [...found, ...calls.map(standIn)].toSorted(byTime).map(({ id }) => id)
  }

  function lookAt(index: number) {
    store.setState({ index })
    const { hits } = store.getState()
    if (hits[index]) show(hits[index])
  }

  /** Past the last one it begins again. */
  function step(by: 1 | -1) {
    const { hits, index } = store.getState()
    lookAt(hits.length ? (index + by + hits.length) % hits.length : 0)
  }

  return {
    store,
    open() {
      layers.makeWayFor('search')
      store.setState({ ...CLOSED, open: true })
    },
    close,
    ask(query: string) {
      store.setState({ query, hits: find(query) })
      lookAt(0)
    },
    older: () => step(1),
    newer: () => step(-1),

    /** Keeps looking at the same message while others come and go. */
    messagesChanged(messages: readonly Message[]) {
      window = messages.filter(({ agentActivity }) => !agentActivity) // these have no row
      const { open, query, hits: before, index } = store.getState()
      if (!open || !query) return
      const hits = find(query)
      const same = hits.indexOf(before[index])
      store.setState({ hits, index: same < 0 ? Math.max(0, Math.min(index, hits.length - 1)) : same })
    },
  }
}

const lower = (text: string) => text.toLocaleLowerCase(i18n.language)

const searchedText = ({ plaintext, attachment, forwardedFrom }: Message) =>
  [plaintext, attachment?.caption, forwardedFrom?.senderName].filter(Boolean).join(' ')
