import type { SignInOutcome } from '../../../../../supabase/functions/_brain/rules/signIn.ts'
import { isUnanswered } from '../../../../service/errors.ts'
import { pause } from '../../../brain/cancelled.ts'

const LOOK_EVERY_MS = 2_000
/** Later nobody comes back any more. */
const GIVE_UP_MS = 15 * 60_000

type Needs = {
  /** Shows a page in the system's browser. */
  openPage: (url: string) => void
  readOutcome: (state: string) => Promise<SignInOutcome>
  signal: AbortSignal
}

/** A sign-in in the browser returns to the service, where this asks until it is over. Fails with the service's code. */
export async function signInOutside(page: string, { openPage, readOutcome, signal }: Needs): Promise<void> {
  const state = new URL(page).searchParams.get('state') ?? ''
  openPage(page)
  for (let waited = 0; waited < GIVE_UP_MS; waited += LOOK_EVERY_MS) {
    await pause(LOOK_EVERY_MS, signal)
    const outcome = await readOutcome(state).catch((error: unknown) => {
      if (isUnanswered(error)) return { status: 'pending' } as const // the next look may find the service again
      throw error
    })
    if (outcome.status === 'success') return
    if (outcome.status === 'error') throw new Error(outcome.code || 'OAUTH_FAILED')
  }
  throw new Error('OAUTH_CANCELLED')
}
