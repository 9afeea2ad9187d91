// One shell for each user data directory. A later start hands its arguments to the running one.
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { text } from 'node:stream/consumers'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { takeLock } from '../../lock.ts'
import type { Loopback } from '../chromium/loopback.ts'

export type Start = { argv: string[]; directory: string }

/** True in the first process; it then hears of every later start. */
export function lockDirectory(
  userData: string,
  loopback: Loopback,
  onStart: (start: Start) => void,
): boolean {
  const contact = join(userData, 'running-instance')
  if (!takeLock(join(userData, 'instance-lock'))) return false
  rmSync(contact, { force: true })
  const address = loopback.open(async (_rest, request, response) => {
    onStart(JSON.parse(await text(request)) as Start)
    response.end()
  })
  void address.then((url) => writeFileSync(contact, url, { mode: 0o600 }))
  return true
}

/** Tells the running instance of this start. It may itself have started only a moment ago, so this tries for a while. */
export async function handOver(userData: string, start: Start): Promise<void> {
  for (let tries = 0; tries < 50; tries++) {
    try {
      const address = readFileSync(join(userData, 'running-instance'), 'utf8')
      const answer = await fetch(address, { method: 'POST', body: JSON.stringify(start) })
      if (answer.ok) return
    } catch {}
    await delay(100)
  }
  console.error('Another instance is running but does not answer.')
}
