// The panel of emoji and stickers below the composer.
import { createStore } from 'zustand/vanilla'

import type { Layers } from '../../layers.ts'
import type { Draft } from '../draft.ts'

export type ExpressionTab = 'emoji' | 'stickers' | 'text-stickers'

const signs = new Intl.Segmenter()
/** Whoever writes in stickers does so in the next chat, too. */
let lastTab: ExpressionTab = 'emoji'

export type Expression = ReturnType<typeof createExpression>

export function createExpression({ layers, draft }: { layers: Layers; draft: Draft }) {
  const store = createStore<{ isOpen: boolean; tab: ExpressionTab }>(() => ({ isOpen: false, tab: lastTab }))
  const isOpen = () => store.getState().isOpen
  const close = () => store.setState({ isOpen: false })
  layers.add('panel', { isOpen, close })

  return {
    store,
    close,
    choose(tab: ExpressionTab) {
      lastTab = tab
      store.setState({ tab })
    },
    toggle() {
      if (!isOpen()) layers.makeWayFor('panel')
      store.setState({ isOpen: !isOpen() })
      draft.takeFocus()
    },
    /** Puts a sign where somebody writes. */
    insert(emoji: string) {
      const { start, end } = draft.selection()
      draft.insert(emoji, start, end)
    },
    /** Takes away what is marked, or the sign before the caret: a whole one, however many characters it has. */
    erase() {
      const { text } = draft.store.getState()
      const { start, end } = draft.selection()
      const before = start === end ? [...signs.segment(text.slice(0, start))].at(-1)?.index : start
      if (before !== undefined) draft.insert('', before, end)
    },
  }
}
