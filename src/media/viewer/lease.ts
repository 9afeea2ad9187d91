import { useEffect, useEffectEvent, useState } from 'react'

/** A file of this computer, lent to whoever shows it. */
export type MediaLease = { uri: string; release: () => void }

export type TakeMedia<Lease extends MediaLease> = (
  id: string,
  options: { signal: AbortSignal },
) => Promise<Lease>

/** Holds a file for as long as it is looked at, and gives it back once, also when it comes too late. */
export function useLease<Lease extends MediaLease>(id: string | undefined, take: TakeMedia<Lease>) {
  const [{ of, lease, failed }, setState] = useState<{ of?: object; lease?: Lease; failed?: true }>({})
  const [attempt, setAttempt] = useState(() => ({ id }))
  if (attempt.id !== id) setAttempt({ id })
  const ask = useEffectEvent(take)

  useEffect(() => {
    if (!attempt.id) return undefined
    const looking = new AbortController()
    const { signal } = looking
    const lent = ask(attempt.id, { signal })
    lent.then(
      (taken) => !signal.aborted && setState({ of: attempt, lease: taken }),
      () => !signal.aborted && setState({ of: attempt, failed: true }),
    )
    return () => {
      looking.abort()
      lent.then(({ release }) => release()).catch(() => {})
    }
  }, [attempt])

  const isOurs = of === attempt
  return { lease: isOurs ? lease : undefined, failed: isOurs && !!failed, retry: () => setAttempt({ id }) }
}
