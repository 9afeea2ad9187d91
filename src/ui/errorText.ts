import { i18n } from '../i18n/index.ts'
import { FOR_PEOPLE } from '../lib/refusals.ts'

/**
 * What people read of a failure: its own sentence, if it has one. Codes, and what a browser or a database says about
 * itself, help nobody; refusals of the service that are meant for people are marked.
 */
export function errorText(error: unknown, fallback: string): string {
  if (!(error instanceof Error) || error instanceof TypeError) return fallback
  if ('code' in error && (error as { hint?: string | null }).hint !== FOR_PEOPLE) return fallback
  // Where the connection is to blame otherwise, the disk is here.
  if (/cache_(disk_full|operation_failed|unavailable)/.test(error.message)) return i18n.t('common.diskFailed')
  return /\s/.test(error.message.trim()) ? error.message : fallback
}
