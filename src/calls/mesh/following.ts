// What the service knows of the present call: heard as it happens, and read again and again in case something was missed.
import { createRun } from '../../lib/work/runs.ts'
import { withRequestDeadline } from '../../service/deadlines.ts'
import type { AudioCall, AudioCallSignal } from '../types.ts'
import type { Present } from './present.ts'
import type { CallOfMesh, ServiceOfMesh } from './types.ts'

const PAUSE_MS = 1500
const PAUSE_WHILE_ACTIVE_MS = 10_000
export const READ_MS = 5000
/** What a change brings is on its way through the feed, and reading it at once would only hold that up. */
const AFTER_CHANGE_MS = 300

export function followCall(
  { id }: AudioCall,
  {
    call,
    service,
    present,
    receive,
    readParticipants,
  }: {
    call: CallOfMesh
    service: ServiceOfMesh
    present: Present
    receive: (signals: readonly AudioCallSignal[]) => Promise<void>
    readParticipants: () => Promise<void>
  },
): () => void {
  let stopped = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let changing: ReturnType<typeof setTimeout> | undefined
  const isCurrent = () => !stopped && call.current()?.id === id && !call.ending()

  const pass = createRun(async () => {
    if (!isCurrent()) return
    const matter = present.matter(id).and(isCurrent)
    const signals = withRequestDeadline(
      () => service.getAudioCallSignals(id),
      READ_MS,
      'call_signals_timeout',
    )
    signals.catch(() => {}) // waited for further down
    const row = await matter.still(
      withRequestDeadline(() => service.getAudioCall(id), READ_MS, 'call_state_timeout'),
    )
    if (!row) return call.endCallLocally()
    call.applyCallUpdate(row)
    matter.check()
    // Who is in the call decides whose signals count. One failed read doesn't hold up the other.
    await readParticipants().catch(() => {})
    await receive(await matter.still(signals))
  })

  async function passNow() {
    clearTimeout(timer)
    await pass.fresh().catch(() => {}) // the next one makes up for it
    clearTimeout(timer)
    if (!isCurrent()) return
    const { phase } = call.store.getState()
    timer = setTimeout(() => void passNow(), phase === 'active' ? PAUSE_WHILE_ACTIVE_MS : PAUSE_MS)
  }

  const refreshNow = () => isCurrent() && void readParticipants().catch(() => {})

  const ends = [
    service.watchSignals(id, {
      signal: (signal) => void receive([signal]).catch(() => {}),
      subscribed: () => void passNow(),
    }),
    service.watchParticipants(id, { changed: refreshNow, subscribed: refreshNow }),
    call.store.subscribe((now, before) => {
      if (now.phase === before.phase) return
      clearTimeout(changing)
      changing = setTimeout(() => void passNow(), AFTER_CHANGE_MS)
    }),
  ]
  void passNow()

  return () => {
    stopped = true
    clearTimeout(timer)
    clearTimeout(changing)
    for (const end of ends) end()
  }
}
