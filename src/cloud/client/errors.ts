/** A failure in words for people. `code`: the service's own, or one of the client's. */
export class CloudError extends Error {
  readonly code: string

  constructor(code: string, message: string) {
    super(message)
    this.code = code
  }
}

/** What people read of a failure; `fallback` where it has no words. */
export const messageOf = (error: unknown, fallback: string) =>
  (error instanceof Error && error.message) || fallback
