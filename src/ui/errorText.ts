/**
 * What people read of a failure: its own sentence, if it has one. Codes, and what a browser or a database says about
 * itself, help nobody.
 */
export function errorText(error: unknown, fallback: string): string {
  if (!(error instanceof Error) || error instanceof TypeError || 'code' in error) return fallback
  return /\s/.test(error.message.trim()) ? error.message : fallback
}
