/*
 * Writes a text to the clipboard and keeps `isCopied` true for 1.6 seconds afterwards, or calls
 * `onFailed` when the write fails.
 */
import { useEffect, useState } from 'react'
import { hapticConfirm } from './controls/haptics.ts'

const COPIED_MS = 1_600

/** Copies a text; for a moment the button can then say so. */
export function useCopy({ onFailed }: { onFailed: () => void }) {
  const [isCopied, setIsCopied] = useState(false)

  useEffect(() => {
    if (!isCopied) return undefined
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [isCopied])

  async function copy(text: string) {
    // An empty text counts as neither copied nor failed.
    if (!text) return
    try {
      await navigator.clipboard.writeText(text)
      hapticConfirm()
      setIsCopied(true)
    } catch {
      onFailed()
    }
  }

  return { isCopied, copy }
}
