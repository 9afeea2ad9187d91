// What somebody is writing in an open chat: the text, the files to go with it, and the message that it answers or
// changes.
import { createStore } from 'zustand/vanilla'

import type { Attachment, Message } from '../../messaging/index.ts'
import type { Layers } from '../layers.ts'

export type Content = {
  text: string
  replyTo: Message | null
  editing: Message | null
  /** One file of any kind, or up to ten photos. */
  files: readonly Attachment[]
}

/** Something that can be sent. */
export const hasContent = ({ text, files }: Pick<Content, 'text' | 'files'>) =>
  !!text.trim() || files.length > 0

type State = Content & {
  caret: number
  /** Where what is marked ends; at the caret when nothing is. */
  markedTo: number
  /** Rises when the field has to take the focus, with its caret where it is told. */
  focus: number
}

const EMPTY: Content = { text: '', replyTo: null, editing: null, files: [] }

const contentOf = ({ text, replyTo, editing, files }: Content): Content => ({ text, replyTo, editing, files })

export type Draft = ReturnType<typeof createDraft>

export function createDraft({ layers }: { layers: Layers }) {
  const store = createStore<State>(() => ({ ...EMPTY, caret: 0, markedTo: 0, focus: 0 }))
  /** Rises with each change, so that a late failure knows whether its text may come back. */
  let revision = 0
  /** What stood here before an edit took its place. */
  let parked: Content | null = null
  /** Taken and not yet in safe hands: its files are still being read. */
  const leaving = new Set<Content>()

  function change(next: Partial<State>) {
    revision += 1
    store.setState(next)
  }
  /** The same, and the field takes the focus. */
  function changeAndFocus(next: Partial<Content>, caret = (next.text ?? store.getState().text).length) {
    change({ ...next, caret, markedTo: caret, focus: store.getState().focus + 1 })
  }

  /** What an edit had pushed aside, or nothing. */
  function unpark(): Content {
    const before = parked ?? EMPTY
    parked = null
    return before
  }

  function closeBanner() {
    if (store.getState().editing) changeAndFocus(unpark())
    else changeAndFocus({ replyTo: null }, store.getState().caret)
  }
  layers.add('banner', {
    isOpen: () => !!store.getState().replyTo || !!store.getState().editing,
    close: closeBanner,
  })

  return {
    store,
    closeBanner,
    takeFocus: () => store.setState(({ focus }) => ({ focus: focus + 1 })),

    /** The field's own changes. */
    type(text: string, caret: number) {
      if (text !== store.getState().text) change({ text, caret, markedTo: caret })
    },
    caretMoved(caret: number, markedTo = caret) {
      const before = store.getState()
      if (caret !== before.caret || markedTo !== before.markedTo) store.setState({ caret, markedTo })
    },
    selection() {
      const { text, caret, markedTo } = store.getState()
      return { start: Math.min(caret, text.length), end: Math.min(markedTo, text.length) }
    },

    /** Puts text in the place of what stands between two others. */
    insert(text: string, start: number, end: number) {
      const { text: before } = store.getState()
      changeAndFocus({ text: before.slice(0, start) + text + before.slice(end) }, start + text.length)
    },

    reply(message: Message) {
      layers.makeWayFor('banner')
      const before = store.getState().editing ? unpark() : {}
      changeAndFocus({ ...before, replyTo: message })
    },

    /** For what is sent without the words: they stay, the reply goes along. */
    takeReply(): Message | null {
      const { replyTo } = store.getState()
      if (replyTo) change({ replyTo: null })
      return replyTo
    },

    edit(message: Message) {
      layers.makeWayFor('banner')
      const before = contentOf(store.getState())
      if (!before.editing) parked = before
      changeAndFocus({ ...EMPTY, text: message.plaintext, editing: message })
    },

    /** Files take the place of those before. Whoever prepares them asks first whether they may still come. */
    attach(files: readonly Attachment[]) {
      changeAndFocus({ files }, store.getState().caret)
    },

    /** Whether this file may still be sent, also after an edit that has pushed it aside. */
    holds: (uri: string) =>
      [store.getState(), parked, ...leaving].some((content) =>
        content?.files.some(({ localUri }) => localUri === uri),
      ),

    /**
     * Empties the composer for what is being sent. `putBack` undoes that, unless somebody went on writing; `letGo` ends
     * it, either way.
     */
    take(): { content: Content; putBack: () => void; letGo: () => void } {
      const content = contentOf(store.getState())
      leaving.add(content)
      change(unpark())
      const taken = revision
      return {
        content,
        letGo: () => void leaving.delete(content),
        putBack() {
          if (revision !== taken) return
          if (content.editing) parked = contentOf(store.getState())
          change(content)
        },
      }
    },

    clear() {
      parked = null
      change({ ...EMPTY, caret: 0 })
    },

    /** Messages that are gone can be neither answered nor changed. */
    messagesDeleted(ids: ReadonlySet<string>) {
      const { replyTo, editing } = store.getState()
      if (editing && ids.has(editing.id)) change(unpark())
      else if (replyTo && ids.has(replyTo.id)) change({ replyTo: null })
    },
  }
}
