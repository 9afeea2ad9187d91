// Calls as the page starts with them: what they do is loaded once somebody is signed in and has seen their chats.
import { createStore } from 'zustand/vanilla'

import { afterFirstPicture } from '../lib/work/firstPicture.ts'
import { createMatter, inBackground } from '../lib/work/matter.ts'
import { withRequestDeadline } from '../service/deadlines.ts'
import type { CallEquipment, CallSession, CallSurroundings } from './call/session.ts'
import type { Calls } from './CallProvider.tsx'
import { canUseNativeAudioCalls } from './media/available.ts'
import { noCall, type CallStatusState } from './types.ts'

/** Nobody waits longer to sign out because a call can't be ended. */
const FINISH_MS = 3000

type Needs = CallSurroundings & {
  loadEquipment: () => Promise<CallEquipment>
}

export function createCalls({ loadEquipment, ...surroundings }: Needs): Calls & {
  /** Ends a call before its person signs out. Never fails, and takes seconds at most. */
  finish(): Promise<void>
} {
  // One store serves everyone who signs in during the page's life: each session gets it to write
  // to, so what listens to it never has to subscribe again.
  const store = createStore<CallStatusState>(() => noCall)
  let person: { id: string; session: Promise<CallSession>; loaded?: CallSession; isOver: boolean } | null =
    null

  // Two loads run side by side once the first picture is there. The session is made only after
  // both, and `loaded` is set just before the promise resolves.
  function begin(userId: string) {
    const load = async () => {
      await afterFirstPicture()
      const [{ createCallSession }, equipment] = await Promise.all([
        import('./call/session.ts'),
        loadEquipment(),
      ])
      // The person may have changed during the loads. `selectUser` then found no `loaded` session
      // to stop, so this has to be checked before one is created.
      const signedIn = createMatter(() => !mine.isOver)
      signedIn.check()
      mine.loaded = createCallSession({ ...surroundings, ...equipment, store, userId, signedIn })
      return mine.loaded
    }
    // `load` runs before `mine` has its value. That works only because it awaits something before
    // it first touches `mine`.
    const mine: NonNullable<typeof person> = { id: userId, session: load(), isOver: false }
    inBackground(mine.session)
    return mine
  }

  return {
    store,
    selectUser(userId) {
      // Nobody counts as null on both sides, so naming the same person again keeps the session and
      // its call.
      if (userId === (person?.id ?? null)) return
      // The old person is over before `stop` runs, and the store is emptied after it, so the next
      // one begins with no call.
      if (person) person.isOver = true
      person?.loaded?.stop()
      store.setState(noCall)
      person = userId ? begin(userId) : null
    },

    nativeCallsAvailable: canUseNativeAudioCalls(),
    // Unlike the other actions this waits for the session, so a call started during the load is
    // made once that is done, and a failed load is thrown to the caller.
    async startCall(conversationId, mediaKind) {
      if (!person) throw new Error('Сессия не найдена')
      await (await person.session).startCall(conversationId, mediaKind)
    },
    // From here on, nothing happens until the session is loaded: before that there is no call to
    // act on.
    acceptCall: async () => person?.loaded?.acceptCall(),
    declineCall: async () => person?.loaded?.declineCall(),
    hangUp: async () => person?.loaded?.hangUp(),
    minimizeCall: () => person?.loaded?.minimizeCall(),
    restoreCall: () => person?.loaded?.restoreCall(),
    restoreCallAudio: () => person?.loaded?.restoreCallAudio(),
    toggleMuted: () => person?.loaded?.toggleMuted(),
    toggleSpeaker: () => person?.loaded?.toggleSpeaker(),
    toggleCamera: () => person?.loaded?.toggleCamera(),
    switchCamera: () => person?.loaded?.switchCamera(),

    async finish() {
      await withRequestDeadline(async () => person?.loaded?.finish(), FINISH_MS).catch(() => {})
    },
  }
}
