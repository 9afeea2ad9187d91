import type { TextStore } from '../../service/surroundings.ts'

/** Remembers across a reload which call this computer is in: only here may it go on. */
export function createJoined({ secure, userId }: { secure: TextStore; userId: string }) {
  const key = `ruvo.local-active-call.v1.${userId}`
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
        if ((await secure.get(key)) === callId) await secure.remove(key)
      }),
    isRemembered: (callId: string) =>
      inOrder(async () => (await secure.get(key)) === callId).catch(() => false),
  }
}
