import { useState } from 'react'
import { isWorking } from '../../../../supabase/functions/_brain/rules/statuses.ts'
import type { BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { useMessengerState } from '../../../messaging/index.ts'
import { brainTextResult } from '../../brain/deliveries/results.ts'
import type { AnswerState } from './answers.ts'
import { useLate } from './useLate.ts'

/** A picture may come with the answer, and somebody may have written since. */
const NEWEST = 4

/**
 * Whether a finished task's answer is missing in the chat. On its short way there the row of the work stays, and then
 * gives its place to the answer: `atWork` is the last word before the end, if there was one.
 */
export function useUntilAnswered(roomId: string, snapshot: BrainTaskSnapshot, answer?: AnswerState) {
  const isPending = answer === 'pending'
  const isThere = useMessengerState(({ messages }) => {
    if (!isPending) return false
    const text = brainTextResult(snapshot)?.text
    return messages[roomId]?.slice(-NEWEST).some(({ agent, plaintext }) => agent && plaintext === text)
  })
  const [atWork, setAtWork] = useState<BrainTaskSnapshot>()
  if (isWorking(snapshot.runtime.status) && atWork !== snapshot) setAtWork(snapshot)
  const isLate = useLate(isPending)

  const isMissing = answer === 'failed' || (isPending && !isThere)
  return { isMissing, isOnItsWay: isPending && isMissing && !isLate, atWork }
}
