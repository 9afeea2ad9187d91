const REPORT_MS = 5_000

type Options = {
  /** A call runs or a message is on its way. */
  busy: boolean
  hasPendingOutbox: () => Promise<boolean>
  /** To the shell: a downloaded update waits while this is true. */
  report: (busy: boolean) => Promise<void>
}

/** Reports at once and then again and again, until it is stopped. */
export function watchUpdateActivity({ busy, hasPendingOutbox, report }: Options): () => void {
  let stopped = false

  async function look() {
    // What can't be known counts as work in progress: an update never cuts anything off.
    const waiting = busy || (await hasPendingOutbox().catch(() => true))
    if (!stopped) await report(waiting).catch(() => {}) // the next report comes soon
  }

  void look()
  const timer = setInterval(() => void look(), REPORT_MS)
  return () => {
    stopped = true
    clearInterval(timer)
  }
}
