/** What the service says of a request that it refused; nothing when it never answered. */
export const codeOf = (error: unknown) => (error as { code?: string } | null)?.code ?? ''

/**
 * The service was busy or broke off (`40`: two stood in each other's way; `53`, `57`: it has too much to do or restarts;
 * `PGRST0`: its database is out of reach). Nothing has happened, and the same request may succeed a moment later.
 */
export const isPassing = (error: unknown) => /^(?:08|40|53|55P03|57|PGRST0)/.test(codeOf(error))

/** How a function of the service answered, when it failed. */
export const statusOf = (error: unknown) =>
  (error as { context?: { status?: unknown } } | null)?.context?.status

/** A function of the service that was out of reach. */
export const isUnanswered = (error: unknown) =>
  error instanceof Error && ['FunctionsFetchError', 'FunctionsRelayError'].includes(error.name)

/** An older service that doesn't know this function yet. */
export const isMissingFunction = (error: unknown) => ['PGRST202', '42883'].includes(codeOf(error))

/** The same of a table, or of one of its columns. Within a function it is a fault: ask only about reads and writes. */
export const isMissingTable = (error: unknown) =>
  ['PGRST204', 'PGRST205', '42P01', '42703'].includes(codeOf(error))

/** Asked for by something that could be nobody's number: there is no such row. */
export const isNoId = (error: unknown) => codeOf(error) === '22P02'
