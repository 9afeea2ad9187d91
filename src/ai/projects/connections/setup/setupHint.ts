/*
 * Names the hint that fits a form. Services with a sign-in are decided by type, the others by
 * provider, and the rest share setupHint.
 */
import type { ConnectionForm } from './connectionForm.ts'
import { isSignIn } from './fields.ts'

export function setupHint({ type, provider }: ConnectionForm) {
  if (isSignIn(type)) return 'oauthHint'
  if (provider === 'webmail') return 'webmailSetupHint'
  if (provider === 'mysql_ssh') return 'databaseSshSetupHint'
  return provider === 'mysql' || provider === 'postgres' ? 'databaseSetupHint' : 'setupHint'
}
