import { useState } from 'react'
import type { BrainInputRequest } from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { questionKeyOf } from '../../tasks/board.ts'

type Begun = { selection: readonly string[]; text: string; isOwn: boolean }

const NOTHING: Begun = { selection: [], text: '', isOwn: false }
const MOST = 50

/** By question: its card may leave the screen and come back while somebody answers. */
const answers = new Map<string, Begun>()

/** The answer that somebody has begun to give, and what changes it. */
export function useBegunAnswer(request: BrainInputRequest): [Begun, (change: Partial<Begun>) => void] {
  const key = questionKeyOf(request)
  const [begun, setBegun] = useState(() => answers.get(key) ?? NOTHING)

  function change(news: Partial<Begun>) {
    const next = { ...begun, ...news }
    setBegun(next)
    answers.delete(key)
    answers.set(key, next)
    const [oldest] = answers.keys()
    if (answers.size > MOST) answers.delete(oldest)
  }
  return [begun, change]
}
