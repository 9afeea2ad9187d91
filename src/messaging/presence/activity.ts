// What somebody is doing right now, as both sides keep it. Nothing of it is stored anywhere.
import { isRecord } from '../payloads/record.ts'

export type ActivityKind = 'idle' | 'typing' | 'voice' | 'video'
export type ActivityEvent = { session: string; sequence: number; kind: ActivityKind }

/** The strongest last: whoever films while a text stands half-written is filming. */
const KINDS: readonly ActivityKind[] = ['idle', 'typing', 'voice', 'video']

const ACTIVITY_TTL = 4000
const ACTIVITY_THROTTLE = 1000
const TYPING_IDLE = 2000
const SESSIONS = 32

/** The other side: several of a person's windows may be heard at once. */
export function createPeerActivity() {
  const sessions = new Map<string, { sequence: number; kind: ActivityKind; seen: number }>()
  return {
    receive(event: unknown, now: number) {
      if (!isActivity(event)) return
      const { session, sequence, kind } = event
      if ((sessions.get(session)?.sequence ?? 0) >= sequence) return
      sessions.delete(session)
      sessions.set(session, { sequence, kind, seen: now })
      for (const id of sessions.keys()) if (sessions.size > SESSIONS) sessions.delete(id)
    },
    current(now: number): ActivityKind {
      const heard = [...sessions.values()].filter(({ seen }) => now - seen < ACTIVITY_TTL)
      return KINDS.findLast((kind) => heard.some((session) => session.kind === kind)) ?? 'idle'
    },
    clear: () => sessions.clear(),
  }
}

function isActivity(value: unknown): value is ActivityEvent {
  if (!isRecord(value)) return false
  const { session, sequence, kind } = value
  return (
    typeof session === 'string' &&
    /^[0-9a-f-]{36}$/.test(session) &&
    Number.isSafeInteger(sequence) &&
    Number(sequence) >= 1 &&
    KINDS.some((known) => known === kind)
  )
}

export type ActivityPublisher = ReturnType<typeof createActivityPublisher>

/** One's own side: a change is told at once, a lasting state once a second. */
export function createActivityPublisher({
  send,
  now,
}: {
  send: (event: ActivityEvent) => void
  now: () => number
}) {
  const session = crypto.randomUUID()
  let typedAt = -Infinity
  let recording: ActivityKind = 'idle'
  let sent: ActivityKind = 'idle'
  let sentAt = -Infinity
  let sequence = 0
  let isReady = false

  function tick() {
    if (!isReady) return
    const kind = recording !== 'idle' ? recording : now() - typedAt < TYPING_IDLE ? 'typing' : 'idle'
    if (kind === sent && (kind === 'idle' || now() - sentAt < ACTIVITY_THROTTLE)) return
    sent = kind
    sentAt = now()
    sequence += 1
    send({ session, sequence, kind })
  }

  return {
    tick,
    connected(ready: boolean) {
      isReady = ready
      sent = 'idle'
      sentAt = -Infinity
      tick()
    },
    /** Whether the composer holds text, at each change of it. */
    input(hasText: boolean) {
      typedAt = hasText ? now() : -Infinity
      tick()
    },
    record(kind: ActivityKind) {
      recording = kind
      tick()
    },
    stop() {
      typedAt = -Infinity
      recording = 'idle'
      tick()
    },
  }
}
