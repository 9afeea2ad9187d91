import type { KeyboardEvent } from 'react'

const steps: Record<string, number | undefined> = {
  ArrowUp: -1,
  ArrowLeft: -1,
  ArrowDown: 1,
  ArrowRight: 1,
}

/** Around a search and the list that it narrows down: Enter takes the first hit, the arrow leads to it. */
export function moveIntoList(event: KeyboardEvent<HTMLElement>) {
  const { key, target, currentTarget, nativeEvent } = event
  if (!(target instanceof HTMLInputElement) || nativeEvent.isComposing) return
  const buttons = [...currentTarget.querySelectorAll<HTMLElement>('li button:enabled')]
  const first = buttons.find((button) => button.checkVisibility()) // another panel's list may wait behind this one
  if (!first || !(key === 'ArrowDown' || (key === 'Enter' && target.value.trim()))) return
  event.preventDefault()
  if (key === 'Enter') first.click()
  else first.focus()
}

/** For a group of buttons: the arrow keys lead from one to the next. */
export function moveWithArrows(event: KeyboardEvent<HTMLElement>) {
  const step = steps[event.key]
  if (!step) return
  const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')]
  const at = buttons.indexOf(event.target as HTMLElement)
  if (at < 0) return
  event.preventDefault()
  buttons[at + step]?.focus()
}
