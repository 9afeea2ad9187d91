// People who call each other through the real service, each at a computer of their own. Nothing is drawn and nothing
// sounds; who rings and whom the system tells of what is written down.
import { afterAll } from 'vitest'

import { createWorld, soon, soonEqual, type Somebody } from '../../messaging/journeys/world.ts'
import type { Person } from '../../messaging/testing/index.ts'
import { i18n } from '../../i18n/index.ts'
import { createSound } from '../../media/sound.ts'
import { createCalls } from '../calls.ts'
import { createCallMedia } from '../media/session.ts'
import { createCallMesh } from '../mesh/index.ts'
import { createWires } from '../testing/connections.ts'

export { soon, soonEqual }

export type Caller = ReturnType<typeof withPhone>

/** Every computer can reach every other one. */
const wires = createWires(() => true)
/**
 * A stream without tracks is enough: connections get nothing to send, and there is nothing to
 * stop.
 */
const silence = { getTracks: () => [], getAudioTracks: () => [], getVideoTracks: () => [] }

/**
 * Gives a person of the messaging world a phone: the real calls, media session and mesh, over
 * devices that only keep notes. The variables below belong to this one phone, and the functions it
 * returns read or change them while a call is running.
 */
function withPhone(somebody: Somebody) {
  const { person, userId } = somebody
  const { backend, secure, appState } = person.environment
  // Names this phone among the wires, so that end() cuts its connections and nobody else's. A
  // second computer of the same person gets its own.
  const computer = crypto.randomUUID()
  let tone: 'ring' | 'ringback' | null = null
  let refusal: Error | undefined
  let opening: Promise<void> | undefined
  const notices = { ringing: new Map<string, string>(), missed: [] as string[] }
  const tones = {
    startIncomingCallRingtone: async () => void (tone = 'ring'),
    startOutgoingCallRingback: async () => void (tone = 'ringback'),
    stopCallTones: () => void (tone = null),
  }
  // Serves both the media session and the calls themselves, so a refusal holds wherever permission
  // is asked for.
  const permit = async () => {
    if (refusal) throw refusal
  }
  const openMedia = createCallMedia(
    {
      available: () => true,
      permit,
      async capture() {
        // Without a wait set by openSlowly this is undefined, and capture goes on at once.
        await opening
        return silence as unknown as MediaStream
      },
      connect: () => wires.connect(computer),
      inShell: () => true,
    },
    tones,
  )
  const calls = createCalls({
    client: backend,
    messenger: somebody,
    appState,
    secure,
    sound: createSound(),
    stunUrls: [],
    t: i18n.t,
    notices: {
      // Kept by call, so a call announced twice is still one entry. Missed calls go into a list,
      // where a double would show.
      callArrived: async ({ callId, title, body }) => void notices.ringing.set(callId, `${title}: ${body}`),
      callMissed: async ({ body }) => void notices.missed.push(body),
      // Without an id it takes down the notices of all calls.
      dismissCall(id) {
        if (id) notices.ringing.delete(id)
        else notices.ringing.clear()
      },
    },
    // The mesh is the real one; what it would need from a browser comes from the pieces above.
    loadEquipment: async () => ({ createCallMesh, openMedia, tones, permit }),
  })
  // The phone is signed in before anybody gets hold of it, so it can ring from the start.
  calls.selectUser(userId)
  return {
    somebody,
    userId,
    calls,
    notices,
    state: calls.store.getState,
    // Functions rather than values, so that soonEqual can ask again until the phase changes.
    phase: () => calls.store.getState().phase,
    error: () => calls.store.getState().error,
    /** What is heard. */
    tone: () => tone,
    refuseDevices: (reason?: string) => void (refusal = reason ? new Error(reason) : undefined),
    /** Microphone and camera take this long to open. */
    openSlowly: (wait?: Promise<void>) => void (opening = wait),
    // The user goes first and the wires after, so the calls are already signed off when their
    // connections break.
    end() {
      calls.selectUser(null)
      wires.tear(computer)
    },
  }
}

export function createCallingWorld() {
  const world = createWorld()
  const callers: Caller[] = []
  // Registers a hook, so createCallingWorld has to be called at the top of a test file and not
  // within a test. A caller that a test has already ended is ended here once more, which end() has
  // to bear.
  afterAll(() => {
    callers.forEach((caller) => caller.end())
    wires.end()
  })
  // Whoever arrives goes on the list, or their phone would stay signed in after the tests.
  const settled = (caller: Caller) => {
    callers.push(caller)
    return caller
  }

  return {
    arrive: async (handle?: string) => settled(withPhone(await world.arrive(handle ? { handle } : {}))),
    /** The page is loaded anew, or another computer of the same person is switched on. */
    arriveAs: async (person: Person) => settled(withPhone(await world.arriveAs(person))),
    folder: world.folder,
    /** Two who call one person in the same instant may both find them free. */
    ringPastBusy: (chat: string, caller: Caller, callee: Caller) =>
      world.query(
        `with call as (insert into public.audio_calls (conversation_id, caller_id, callee_id, media_kind, status)
            values ($1, $2, $3, 'audio', 'ringing') returning id, created_at)
          insert into public.audio_call_participants (call_id, user_id, status, joined_at)
            select id, $2, 'joined', created_at from call union all select id, $3, 'invited', null from call`,
        [chat, caller.userId, callee.userId],
      ),
    /** How the service sees the calls of a chat. */
    async statuses(chat: string): Promise<string[]> {
      // Returns every call the chat has had, in no fixed order, so compare the whole list only
      // when there is a single call.
      const rows = await world.query<{ status: string }>(
        'select status from public.audio_calls where conversation_id = $1',
        [chat],
      )
      return rows.map(({ status }) => status)
    },
    async group(one: Caller, others: Caller[]): Promise<string> {
      const ids = others.map(({ userId }) => userId)
      const { id: chat } = await one.somebody.createGroup('Дача', ids)
      // Creating the group settles for its maker first. Waiting until the others have it too keeps
      // a call from reaching somebody who doesn't know the chat yet.
      await soonEqual(() => others.every(({ somebody }) => somebody.getConversation(chat)), true)
      return chat
    },
    async direct(one: Caller, other: Caller): Promise<string> {
      const { id: chat } = await one.somebody.startDirect(other.userId)
      // As with a group, the other side has to know the chat before anybody calls in it.
      await soonEqual(() => !!other.somebody.getConversation(chat), true)
      return chat
    },
  }
}
