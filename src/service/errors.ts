/** What the service says of a request that it refused; nothing when it never answered. */
export const codeOf = (error: unknown) => (error as { code?: string } | null)?.code ?? ''

/** How a function of the service answered, when it failed. */
export const statusOf = (error: unknown) =>
  (error as { context?: { status?: unknown } } | null)?.context?.status

/** An older service that doesn't know this function yet. */
export const isMissingFunction = (error: unknown) => ['PGRST202', '42883'].includes(codeOf(error))
