import { useRef, type ComponentProps, type MouseEvent, type PointerEvent } from 'react'
import { hapticSelection } from './haptics.ts'

const STILL_PX = 8

export type PressableProps = Omit<ComponentProps<'button'>, 'onClick'> & {
  hapticFeedback?: boolean
  onPress?: (event: MouseEvent<HTMLButtonElement>) => void
  onLongPress?: (event: PointerEvent<HTMLButtonElement>) => void
  onPressIn?: (event: PointerEvent<HTMLButtonElement>) => void
  longPressMs?: number
}

type Hold = { timer: ReturnType<typeof setTimeout>; x: number; y: number }

/** The one thing to press: a button whose long press doesn't also count as a press. */
export function HapticPressable({
  hapticFeedback = true,
  onPress,
  onLongPress,
  onPressIn,
  longPressMs = 500,
  ...button
}: PressableProps) {
  const longPressed = useRef(false)
  const hold = useRef<Hold>(undefined)

  const letGo = () => clearTimeout(hold.current?.timer)

  function pressIn(event: PointerEvent<HTMLButtonElement>) {
    button.onPointerDown?.(event)
    if (event.button !== 0) return
    longPressed.current = false
    onPressIn?.(event)
    if (!onLongPress) return
    letGo()
    const timer = setTimeout(() => {
      longPressed.current = true
      onLongPress(event)
    }, longPressMs)
    hold.current = { timer, x: event.clientX, y: event.clientY }
  }

  function press(event: MouseEvent<HTMLButtonElement>) {
    // A long press may end elsewhere, on the sheet that it opened; the next key press is none of its business.
    const wasLong = longPressed.current && event.detail > 0
    longPressed.current = false
    if (wasLong || !onPress) return
    onPress(event)
    // A task of its own: what the press does comes first.
    if (hapticFeedback) setTimeout(hapticSelection)
  }

  return (
    <button
      type="button"
      {...button}
      onPointerDown={pressIn}
      onPointerUp={(event) => {
        letGo()
        button.onPointerUp?.(event)
      }}
      onPointerLeave={(event) => {
        letGo()
        button.onPointerLeave?.(event)
      }}
      onPointerCancel={(event) => {
        letGo()
        button.onPointerCancel?.(event)
      }}
      onPointerMove={(event) => {
        const start = hold.current
        if (start && Math.hypot(event.clientX - start.x, event.clientY - start.y) > STILL_PX) letGo()
        button.onPointerMove?.(event)
      }}
      onClick={onPress && press}
    />
  )
}
