// Presses on messages, told apart once for the whole list: rows stay plain markup, however many there are.
import type { KeyboardEvent, MouseEvent, PointerEvent } from 'react'

import { varietyOf, type Message } from '../../../messaging/index.ts'
import { hapticLongPress } from '../../../ui/index.ts'
import { bodies } from '../../bubble/bodies/index.ts'
import type { ChatView } from '../../view.ts'

const HOLD_MS = 360
const STILL_PX = 8
const LIKE = '👍'

/** Sliders and players inside a message have presses of their own. */
const isOnControl = (target: EventTarget) => target instanceof Element && !!target.closest('[data-control]')

export function createGestures(chat: ChatView) {
  const { message: find, selection, actions, operations } = chat
  let holding: { timer: ReturnType<typeof setTimeout>; x: number; y: number } | undefined
  /** The press that ends a long one is none. */
  let consumed = false
  /** The words that were marked when a press began. */
  let markedBefore = ''

  const letGo = () => clearTimeout(holding?.timer)
  const isSelecting = () => selection.store.getState().ids.size > 0
  function messageOf(target: EventTarget) {
    // A photo of an album is a message of its own.
    const place =
      target instanceof Element ? target.closest<HTMLElement>('[data-photo], [data-message]') : null
    return place ? find(place.dataset.photo ?? place.dataset.message!) : undefined
  }
  const isOnBubble = (target: EventTarget) => target instanceof Element && !!target.closest('[data-bubble]')
  const markedText = () => getSelection()?.toString() ?? ''
  /** Whoever marks words may let go over a link. */
  const marksText = ({ detail }: MouseEvent) => detail > 0 && !['', markedBefore].includes(markedText())

  return {
    onPointerDown({ target, button, clientX: x, clientY: y }: PointerEvent) {
      letGo()
      consumed = false
      markedBefore = markedText()
      const message = messageOf(target)
      if (button !== 0 || !message || !isOnBubble(target) || isOnControl(target)) return
      const timer = setTimeout(() => {
        if (markedText() || message.status === 'sending') return
        consumed = true
        hapticLongPress()
        selection.start(message)
      }, HOLD_MS)
      holding = { timer, x, y }
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (holding && Math.hypot(clientX - holding.x, clientY - holding.y) > STILL_PX) letGo()
    },
    onPointerUp: letGo,
    onPointerCancel: letGo,

    /** The second press of two is an answer, not the choice of a word. */
    onMouseDown(event: MouseEvent) {
      if (event.detail > 1 && isOnBubble(event.target)) event.preventDefault()
    },

    /** Before anything inside the row hears of it: while messages are being chosen, every press chooses. */
    onClickCapture(event: MouseEvent) {
      const message = messageOf(event.target)
      const isNone = consumed || marksText(event)
      const chooses = !isNone && isSelecting() && !!message
      if (chooses) selection.toggle(message)
      if (chooses || isNone) {
        event.stopPropagation()
        event.preventDefault()
      }
      consumed = false
    },

    onClick({ target }: MouseEvent) {
      const message = messageOf(target)
      if (!message || !isOnBubble(target) || isOnControl(target)) return
      const press = bodies[varietyOf(message)].press
      if (markedBefore && !press) return // it only lets go of the marked words
      const run = press && ((pressed: Message) => press.run(pressed, chat))
      if (press?.atOnce && message.status !== 'sending') {
        actions.cancelTap()
        press.run(message, chat)
      } else if (actions.tap(message, run)) void operations.react(message, LIKE)
    },

    onContextMenu(event: MouseEvent) {
      const message = messageOf(event.target)
      if (!message || !isOnBubble(event.target)) return
      event.preventDefault()
      letGo()
      actions.set(message)
    },

    /** On the row itself; what lies in it has keys of its own. */
    onKeyDown(event: KeyboardEvent) {
      const { key, shiftKey, target } = event
      const message = target instanceof Element && target.matches('[data-message]') && messageOf(target)
      if (!message) return
      const opensMenu = key === 'Enter' || key === 'ContextMenu' || (key === 'F10' && shiftKey)
      if (!opensMenu) return
      event.preventDefault()
      if (isSelecting() && key === 'Enter') selection.toggle(message)
      else actions.set(message)
    },
  }
}
