/*
 * Gives a component the results and the error for its query. Each change of the query restarts the
 * timer, and old results stay until an answer replaces them or the query gets too short.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { messageOf } from './errors.ts'

const PAUSE_MS = 250

/** Asks when somebody pauses typing; an answer to words that have changed since is never shown. */
export function useSearch<Found>(
  query: string,
  ask: (query: string) => Promise<readonly Found[]>,
  { shortest = 0 } = {},
) {
  const [results, setResults] = useState<readonly Found[]>()
  const [error, setError] = useState('')
  // Calls the latest `ask` without being a dependency, so a new function on each render doesn't
  // restart the timer.
  const search = useEffectEvent(ask)
  const isLongEnough = query.length >= shortest
  // Set while rendering, so outdated results aren't painted first; checking `results` keeps this
  // from looping.
  if (results && !isLongEnough) setResults(undefined)

  useEffect(() => {
    if (!isLongEnough) return undefined
    let isCurrent = true
    async function run() {
      try {
        const found = await search(query)
        if (!isCurrent) return
        setResults(found)
        setError('')
      } catch (error) {
        if (isCurrent) setError(messageOf(error, 'Операция не выполнена'))
      }
    }
    const timer = setTimeout(() => void run(), PAUSE_MS)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [query, isLongEnough])

  return { results, error }
}
