import { useEffect, useState } from 'react'

const SHORT_MS = 1000

/** Whether something goes on for so long that one should be told of it. */
export function useLate(goesOn: boolean): boolean {
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    if (!goesOn) return undefined
    const timer = setTimeout(() => setLate(true), SHORT_MS)
    return () => {
      clearTimeout(timer)
      setLate(false)
    }
  }, [goesOn])
  return isLate
}
