import type { Card, Task } from './task.ts'

const GOOD_MS = 24 * 3600_000

/** Asks a person to agree to exactly this: `scope` can't change unnoticed before they do. */
export async function reviewOf(
  kind: 'plan' | 'action',
  task: Task,
  summary: string,
  scope: object,
  toolKey?: string,
): Promise<NonNullable<Card['review']>> {
  const bytes = new TextEncoder().encode(JSON.stringify(scope))
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes))
  return {
    id: crypto.randomUUID(),
    kind,
    summary,
    planVersion: task.plan_version,
    scopeHash: Array.from(hash, (byte) => byte.toString(16).padStart(2, '0')).join(''),
    expiresAt: Date.now() + GOOD_MS,
    ...(toolKey && { toolKey }),
  }
}
