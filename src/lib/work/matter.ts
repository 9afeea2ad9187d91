// After every wait: does the work still matter? The account may have changed, the chat may have been cleared,
// a newer request may have taken its place.

class OvertakenError extends Error {
  constructor(code = 'messenger_session_changed') {
    super(code)
    this.name = 'OvertakenError'
  }
}

export type Matter = {
  readonly current: boolean
  /** Throws once the work no longer matters. */
  check(): void
  /** Waits, then checks. */
  still<T>(wait: PromiseLike<T> | T): Promise<T>
  /** The same, and one more condition; `code` is what callers get to read. */
  and(isCurrent: () => boolean, code?: string): Matter
}

export function createMatter(isCurrent: () => boolean, code?: string): Matter {
  function check() {
    if (!isCurrent()) throw new OvertakenError(code)
  }
  return {
    get current() {
      return isCurrent()
    },
    check,
    async still(wait) {
      const value = await wait
      check()
      return value
    },
    and: (other, otherCode = code) => createMatter(() => isCurrent() && other(), otherCode),
  }
}

/** For work that nobody awaits and whose failure changes nothing: the next run makes up for it. */
export function inBackground(work: Promise<unknown>): void {
  void work.catch(() => {})
}
