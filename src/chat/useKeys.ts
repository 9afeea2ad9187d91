import { useEffect, type RefObject } from 'react'

import type { ChatView } from './view.ts'

/** Escape closes what lies over the messages; words go to an open search, else to the composer, whatever has the focus. */
export function useKeys({ layers, draft, search }: ChatView, room: RefObject<Element | null>) {
  useEffect(() => {
    function press(event: KeyboardEvent) {
      const { key, ctrlKey, metaKey, altKey, isComposing } = event
      const target = event.target as Element
      // A button that takes itself away, as the one that ends a search, leaves the focus nowhere.
      if (target !== document.body && !room.current?.contains(target)) return
      if (key === 'Escape' && !isComposing && layers.back()) return event.preventDefault()
      const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey
      if (!isLetter || target.matches('input, textarea')) return
      // Nothing that was meant for a search may be sent.
      if (search.store.getState().open)
        room.current?.querySelector<HTMLElement>('[role=search] input')?.focus()
      else draft.takeFocus()
    }
    addEventListener('keydown', press)
    return () => removeEventListener('keydown', press)
  }, [layers, draft, search, room])
}
