/** Where and why something failed, without the statement and its values that database errors carry along. */
export function report(what: string, error: unknown) {
  console.error(`${what}:`, error instanceof Error ? error.stack : error)
}
