/*
 * Runs signInOutside on a faked clock against answers given in advance, and notes each state it
 * asks about. The cases cover success, a lost connection, failure and leaving early.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SignInOutcome } from '../../../../../supabase/functions/_brain/rules/signIn.ts'
import { signInOutside } from './signInOutside.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Stands for a request that got no answer, after which the asking has to go on.
 */
const offline = Object.assign(new Error('Failed to send'), { name: 'FunctionsFetchError' })

async function signIn(...answers: (SignInOutcome | Error)[]) {
  const leaving = new AbortController()
  const asked: string[] = []
  const end = signInOutside('https://github.com/login?state=one', {
    openPage: () => {},
    signal: leaving.signal,
    readOutcome: async (state) => {
      asked.push(state)
      // Once the given answers are used up, the sign-in stays pending.
      const answer = answers.shift() ?? { status: 'pending' }
      if (answer instanceof Error) throw answer
      return answer
    },
  }).then(
    () => 'connected',
    (error: Error) => error.message,
  )
  // The clock has to move before the end is awaited, or the pauses would never pass. Aborting
  // afterwards ends a sign-in that is still pending.
  await vi.advanceTimersByTimeAsync(10_000)
  leaving.abort()
  return { end: await end, asked }
}

test('a sign-in is asked about until it is over, also past a cut line', async () => {
  expect(await signIn({ status: 'pending' }, offline, { status: 'success' })).toEqual({
    end: 'connected',
    asked: ['one', 'one', 'one'],
  })
})

test.each([
  [{ status: 'error', code: 'GITHUB_REPOSITORY_NOT_AVAILABLE' }, 'GITHUB_REPOSITORY_NOT_AVAILABLE'],
  [new Error('Подтверждение устарело.'), 'Подтверждение устарело.'],
] as const)('%j ends it', async (answer, end) => expect((await signIn(answer)).end).toBe(end))

test('nobody asks any more once the person has left', async () => {
  const { end, asked } = await signIn()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(end).toBe('AI_RUN_CANCELLED')
  // One look every two seconds makes five in the first ten; the ten seconds after leaving add
  // none.
  expect(asked).toHaveLength(5)
})
