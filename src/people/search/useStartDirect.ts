/*
 * Wraps startDirect so that a second press is ignored while a chat is being opened, and exposes
 * the person's id for the spinner. The outcome goes to the caller's handlers if the component is
 * still mounted.
 */
import { useEffect, useRef, useState } from 'react'
import { useMessenger, type Profile } from '../../messaging/index.ts'

type Started = { id: string; missingKeys: number }

/** Opens the chat with a person, one at a time. Whoever has left meanwhile hears no more of it. */
export function useStartDirect(handlers: {
  onStarted: (person: Profile, chat: Started) => void
  onFailed: (error: unknown) => void
}) {
  const { startDirect } = useMessenger()
  const [openingId, setOpeningId] = useState<string>()
  // A ref changes at once, whereas state would let a second press before the next render through.
  const isOpening = useRef(false)
  const isShown = useRef(false)
  useEffect(() => {
    // Set in the effect, not just initially, so that mounting again after a cleanup turns it back
    // on.
    isShown.current = true
    return () => void (isShown.current = false)
  }, [])

  async function start(person: Profile) {
    if (isOpening.current) return
    isOpening.current = true
    setOpeningId(person.id)
    try {
      const chat = await startDirect(person.id)
      if (isShown.current) handlers.onStarted(person, chat)
    } catch (error) {
      if (isShown.current) handlers.onFailed(error)
    }
    isOpening.current = false
    setOpeningId(undefined)
  }
  return { start, openingId }
}
