const REMEMBERED = 2000

export type KeyDeliveryGate = ReturnType<typeof createKeyDeliveryGate>

/** Lets each key copy be delivered once: repeats are dropped, deliveries of one copy run one after another. */
export function createKeyDeliveryGate() {
  const delivered = new Map<string, string>()
  const running = new Map<string, { fingerprint: string; valid: boolean; result: Promise<boolean> }>()

  function remember(key: string, fingerprint: string) {
    delivered.delete(key)
    delivered.set(key, fingerprint)
    if (delivered.size > REMEMBERED) delivered.delete(delivered.keys().next().value!)
  }

  return {
    /** The task's answer; false without running it when the same was delivered already. */
    async run(key: string, fingerprint: string, task: () => Promise<boolean>): Promise<boolean> {
      for (let other = running.get(key); other; other = running.get(key)) {
        if (other.valid && other.fingerprint === fingerprint) {
          await other.result
          return false
        }
        await other.result.catch(() => {})
      }
      if (delivered.get(key) === fingerprint) return false
      const run = { fingerprint, valid: true, result: Promise.resolve().then(task) }
      running.set(key, run)
      try {
        const done = await run.result
        if (done && run.valid) remember(key, fingerprint)
        return done
      } finally {
        if (running.get(key) === run) running.delete(key)
      }
    },

    /** Forgets every delivery whose key begins so; with "", all of them. */
    invalidate(prefix = '') {
      for (const key of delivered.keys()) if (key.startsWith(prefix)) delivered.delete(key)
      for (const [key, run] of running) if (key.startsWith(prefix)) run.valid = false
    },
  }
}
