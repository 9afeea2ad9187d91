// What somebody is writing in an open chat: the text, and the message that it answers or changes.
import { createStore } from 'zustand/vanilla'

import type { Message } from '../../messaging/index.ts'
import type { Layers } from '../layers.ts'

type Content = {
  text: string
  replyTo: Message | null
  editing: Message | null
}

type State = Content & {
  caret: number
  /** Rises when the field has to take the focus, with its caret where it is told. */
  focus: number
}

const EMPTY: Content = { text: '', replyTo: null, editing: null }

export type Draft = ReturnType<typeof createDraft>

export function createDraft({ layers }: { layers: Layers }) {
  const store = createStore<State>(() => ({ ...EMPTY, caret: 0, focus: 0 }))
  /** Rises with each change, so that a late failure knows whether its text may come back. */
  let revision = 0
  /** What stood here before an edit took its place. */
  let parked: Content | null = null

  function change(next: Partial<State>) {
    revision += 1
    store.setState(next)
  }
  /** The same, and the field takes the focus. */
  function changeAndFocus(next: Partial<Content>, caret = (next.text ?? store.getState().text).length) {
    change({ ...next, caret, focus: store.getState().focus + 1 })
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
      if (text !== store.getState().text) change({ text, caret })
    },
    caretMoved(caret: number) {
      if (caret !== store.getState().caret) store.setState({ caret })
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

    edit(message: Message) {
      layers.makeWayFor('banner')
      const { text, replyTo, editing } = store.getState()
      if (!editing) parked = { text, replyTo, editing }
      changeAndFocus({ text: message.plaintext, replyTo: null, editing: message })
    },

    /** Empties the composer for what is being sent. `putBack` undoes that, unless somebody went on writing. */
    take(): { content: Content; putBack: () => void } {
      const { text, replyTo, editing } = store.getState()
      const content = { text, replyTo, editing }
      change(unpark())
      const taken = revision
      return {
        content,
        putBack() {
          if (revision !== taken) return
          const { text: now, replyTo: nowTo } = store.getState()
          if (editing) parked = { text: now, replyTo: nowTo, editing: null }
          change(content)
        },
      }
    },

    /** Messages that are gone can be neither answered nor changed. */
    messagesDeleted(ids: ReadonlySet<string>) {
      const { replyTo, editing } = store.getState()
      if (editing && ids.has(editing.id)) change(unpark())
      else if (replyTo && ids.has(replyTo.id)) change({ replyTo: null })
    },
  }
}
