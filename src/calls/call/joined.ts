import type { TextStore } from '../../service/surroundings.ts'
import type { CallStatusState } from '../types.ts'

/** What somebody keeps from the others of a call. */
export type Switches = Pick<CallStatusState, 'muted' | 'cameraEnabled'>

/** Remembers across a reload which call this computer is in: only here may it go on. */
export function createJoined({ secure, userId }: { secure: TextStore; userId: string }) {
  const key = `ruvo.local-active-call.v1.${userId}`
  const switchesKey = `ruvo.local-call-switches.v1.${userId}`
  let last: Promise<unknown> = Promise.resolve()

  /** In order: whoever hangs up at once must not find the call remembered after it was forgotten. */
  function inOrder<T>(work: () => Promise<T>): Promise<T> {
    const next = last.then(work)
    last = next.catch(() => {})
    return next
  }

  return {
    remember: (callId: string) => inOrder(() => secure.set(key, callId)),
    forget: (callId: string) =>
      inOrder(async () => {
        if ((await secure.get(key)) !== callId) return
        await secure.remove(key)
        await secure.remove(switchesKey)
      }),
    isRemembered: (callId: string) =>
      inOrder(async () => (await secure.get(key)) === callId).catch(() => false),

    rememberSwitches: (callId: string, { muted, cameraEnabled }: Switches) =>
      inOrder(() => secure.set(switchesKey, JSON.stringify({ callId, muted, cameraEnabled }))),
    /** Nothing when none was touched. */
    async switchesOf(callId: string): Promise<Partial<Switches>> {
      const text = await inOrder(() => secure.get(switchesKey))
      const { callId: known, ...switches } = JSON.parse(text ?? '{}') as Partial<
        Switches & { callId: string }
      >
      return known === callId ? switches : {}
    },
  }
}
