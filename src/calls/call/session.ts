// Everything that runs for calls while one person is signed in, joined. It is made anew for each account and ended
// whole, so nothing of one account can reach the next.
import type { SupabaseClient } from '@supabase/supabase-js'
import type { StoreApi } from 'zustand/vanilla'

import type { Translate } from '../../i18n/index.ts'
import { inBackground, type Matter } from '../../lib/work/matter.ts'
import type { Sound } from '../../media/sound.ts'
import type { Messenger } from '../../messaging/index.ts'
import type { Notices } from '../../page/notices/index.ts'
import type { AppState, TextStore } from '../../service/surroundings.ts'
import type { CallTones, OpenCallMediaSession } from '../media/types.ts'
import type { CallMesh, CreateCallMesh } from '../mesh/types.ts'
import { createCallService } from '../service/index.ts'
import type { CallMediaKind, CallStatusState } from '../types.ts'
import { createAnswering } from './answering.ts'
import { createControls } from './controls.ts'
import { createCurrent } from './current.ts'
import { createEnding } from './ending.ts'
import { createIncoming } from './incoming.ts'
import { createJoined } from './joined.ts'
import { createMissed } from './missed.ts'
import { createRejoining } from './rejoining.ts'
import { createStarting } from './starting.ts'
import { startUpkeep } from './upkeep.ts'

/** Asks the system for microphone and camera; a refusal is a sentence for people. */
export type Permit = (kind: CallMediaKind) => Promise<void>

/** What calls need from outside themselves. */
export type CallSurroundings = {
  client: SupabaseClient
  messenger: Pick<Messenger, 'store' | 'getConversation' | 'foundation'>
  notices: Pick<Notices, 'callArrived' | 'callMissed' | 'dismissCall'>
  appState: AppState
  secure: TextStore
  sound: Sound
  /** For a service that lends no relay; may be empty. */
  stunUrls: readonly string[]
  t: Translate
}

/** What a page has for calls: its code is loaded with them. */
export type CallEquipment = {
  createCallMesh: CreateCallMesh
  openMedia: OpenCallMediaSession
  tones: CallTones
  permit: Permit
}

export type CallSession = ReturnType<typeof createCallSession>

export function createCallSession({
  client,
  messenger,
  notices,
  appState,
  secure,
  sound,
  stunUrls,
  t,
  createCallMesh,
  openMedia,
  tones,
  permit,
  store,
  userId,
  signedIn,
}: CallSurroundings &
  CallEquipment & {
    store: StoreApi<CallStatusState>
    userId: string
    /** Holds while this person is signed in. */
    signedIn: Matter
  }) {
  const { clock, device } = messenger.foundation
  const service = createCallService({ client, appState, stunUrls, now: Date.now })
  const current = createCurrent({ store, userId, messenger, signedIn })
  const joined = createJoined({ secure, userId })

  // The mesh ends and updates the call, and whoever ends or updates it closes the mesh: they are made in this order
  // and speak to each other only later.
  const mesh: CallMesh = createCallMesh({
    service,
    openMedia,
    tones,
    call: {
      store,
      userId: () => (signedIn.current ? userId : null),
      current: current.call,
      joinedHere: () => current.flags.joinedHere,
      ending: () => current.flags.ending,
      applyCallUpdate: (call) => incoming.applyCallUpdate(call),
      endCallLocally: (reason) => (reason ? ending.endCallLocally(reason) : incoming.leftByService()),
      endAnsweredElsewhere: (callId) => ending.endAnsweredElsewhere(callId),
    },
  })
  const shared = { current, mesh, service, tones, notices, messenger, permit, t }
  const ending = createEnding({
    ...shared,
    forgetJoined: joined.forget,
    idle: () => incoming.lookForOpenCall(),
  })
  const starting = createStarting({ ...shared, ending, signedIn, rememberJoined: joined.remember })
  const incoming = createIncoming({
    ...shared,
    ending,
    missed: createMissed({ ...shared, signedIn }),
    whenAsked: starting.whenAsked,
    rejoin: createRejoining({ ...shared, ...joined }),
  })

  let wasForeground = appState.isForeground()
  const stops = [
    current.stop,
    startUpkeep({
      ...shared,
      ending,
      sound,
      clock: { now: clock.now, adjust: (conversationId) => clock.adjust(client, conversationId) },
      touchPresence: async () => {
        if (appState.isForeground()) await device.touchDevicePresence(userId)
      },
      follow: mesh.follow,
    }),
    incoming.watch(),
    appState.observe(() => {
      const isBack = !wasForeground && appState.isForeground()
      wasForeground = appState.isForeground()
      if (!isBack) return
      inBackground(service.getCallIceServers())
      incoming.lookForOpenCall()
      if (mesh.session()) mesh.scheduleAudioRouteRestore()
    }),
  ]
  inBackground(service.getCallIceServers()) // a call shouldn't wait for them

  return {
    startCall: starting.startCall,
    ...createAnswering({ ...shared, ending, rememberJoined: joined.remember }),
    hangUp: ending.hangUp,
    declineCall: ending.declineCall,
    ...createControls({ ...shared, ...joined }),

    /** Before the person leaves: afterwards the service listens to them no more. */
    async finish() {
      await starting.whenAsked() // a call on its way to the service would ring for nobody
      if (current.flags.joinedHere) await ending.hangUp()
      await ending.allSaid()
    },
    /** The next person must neither see nor hear anything of this one's call. */
    stop() {
      for (const stop of stops) stop()
      ending.stop()
      tones.stopCallTones()
      notices.dismissCall()
      inBackground(mesh.closeCallMedia())
      mesh.resetCallMesh()
    },
  }
}
