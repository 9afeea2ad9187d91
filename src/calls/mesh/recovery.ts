// Members whose connection was lost: they have half a minute to come back, and the side that offers looks for new ways.

const GRACE_MS = 30_000
const FIRST_RESTART_MS = { disconnected: 1500, failed: 0 }
const BETWEEN_RESTARTS_MS = 5000
const MOST_RESTARTS = 2

type Timer = ReturnType<typeof setTimeout>
type Loss = { grace: Timer; next?: Timer | undefined; isRestarting: boolean; restarts: number }

export type Recovery = ReturnType<typeof createRecovery>

export function createRecovery({
  restart,
  giveUp,
}: {
  /** Fails when the offer didn't reach the service: such an attempt doesn't count. */
  restart: (peer: string) => Promise<void>
  giveUp: (peer: string) => void
}) {
  const losses = new Map<string, Loss>()

  function schedule(peer: string, loss: Loss, ms: number) {
    if (loss.next || loss.isRestarting || loss.restarts >= MOST_RESTARTS) return
    loss.next = setTimeout(() => void attempt(peer, loss), ms)
  }

  async function attempt(peer: string, loss: Loss) {
    loss.next = undefined
    loss.isRestarting = true
    await restart(peer).then(
      () => (loss.restarts += 1),
      () => {},
    )
    loss.isRestarting = false
    if (losses.get(peer) === loss) schedule(peer, loss, BETWEEN_RESTARTS_MS)
  }

  function found(peer: string) {
    const loss = losses.get(peer)
    clearTimeout(loss?.grace)
    clearTimeout(loss?.next)
    losses.delete(peer)
  }

  return {
    isAnyLost: () => losses.size > 0,
    lost(peer: string, state: keyof typeof FIRST_RESTART_MS) {
      let loss = losses.get(peer)
      if (!loss) {
        loss = { isRestarting: false, restarts: 0, grace: setTimeout(() => giveUp(peer), GRACE_MS) }
        losses.set(peer, loss)
      }
      schedule(peer, loss, FIRST_RESTART_MS[state])
    },
    found,
    forgetAll: () => [...losses.keys()].forEach(found),
  }
}
