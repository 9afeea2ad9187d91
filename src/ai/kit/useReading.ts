import { useEffect, useEffectEvent, useReducer, useState } from 'react'

export type Reading<Value> = {
  value: Value | undefined
  /** The last try: what came before may still be there. */
  failed: boolean
  again: () => void
  /** Puts what one knows to be newer in place of what was read. */
  show: (value: Value) => void
  /** Changes what is shown by then, as a request may have taken a while. What isn't there yet is read. */
  change: (to: (shown: Value) => Value) => void
}

/** Reads whenever the screen comes to the front, and again when `subject` changes. */
export function useReading<Value>(read: () => Promise<Value>, subject = ''): Reading<Value> {
  const [found, setFound] = useState<{ subject: string; value?: Value; failed: boolean }>()
  const [turn, again] = useReducer((turns: number) => turns + 1, 0)
  const readNow = useEffectEvent(read)

  useEffect(() => {
    let isOver = false
    readNow().then(
      (value) => isOver || setFound({ subject, value, failed: false }),
      () =>
        isOver ||
        setFound((before) => ({ ...(before?.subject === subject ? before : { subject }), failed: true })),
    )
    return () => void (isOver = true)
  }, [subject, turn])

  const show = (value: Value) => setFound({ subject, value, failed: false })
  const current = found?.subject === subject ? found : undefined
  function change(to: (shown: Value) => Value) {
    if (current?.value === undefined) return again()
    setFound((shown) =>
      shown?.subject === subject && shown.value !== undefined ? { ...shown, value: to(shown.value) } : shown,
    )
  }
  return { value: current?.value, failed: current?.failed ?? false, again, show, change }
}
