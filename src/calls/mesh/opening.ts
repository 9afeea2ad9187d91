// The media of the present call: opened once, whoever asks first.
import { inBackground } from '../../lib/work/matter.ts'
import type {
  CallMediaSession,
  CallMediaSessionOptions,
  CallTones,
  OpenCallMediaSession,
} from '../media/types.ts'
import type { AudioCall } from '../types.ts'
import type { Present } from './present.ts'
import type { CallOfMesh, ServiceOfMesh } from './types.ts'

/**
 * What `createMedia` hands out: the open session, the way to get one, and the two ways to let go
 * of it.
 */
export type Media = ReturnType<typeof createMedia>

export function createMedia({
  call,
  service,
  openMedia,
  tones,
  present,
  onIceCandidate,
  onConnectionState,
}: {
  call: CallOfMesh
  service: ServiceOfMesh
  openMedia: OpenCallMediaSession
  tones: CallTones
  present: Present
} & Pick<CallMediaSessionOptions, 'onIceCandidate' | 'onConnectionState'>) {
  const { store } = call
  let session: CallMediaSession | null = null
  // Set only while an opening runs. Whoever asks meanwhile gets this same promise; once it
  // succeeds, `session` answers instead.
  let opening: Promise<CallMediaSession> | undefined

  // A null key takes the peer's entry out. An unchanged key leaves the store alone, so its
  // subscribers aren't woken for nothing.
  function showRemoteVideo(peer: string, key: string | null) {
    const shown = store.getState().remoteVideoStreams
    if ((shown[peer] ?? null) === key) return
    const { [peer]: _, ...others } = shown
    store.setState({ remoteVideoStreams: key ? { ...others, [peer]: key } : others })
  }

  /** A caller hears the ringback until somebody answers. */
  function isRingingOthers() {
    const current = call.current()
    return current?.status === 'ringing' && current.callerId === call.userId()
  }

  async function open({ id, mediaKind }: AudioCall): Promise<CallMediaSession> {
    if (!call.userId()) throw new Error('Сессия не найдена')
    // Bound to this call before the first wait, so that every later check asks about the call the
    // opening began for.
    const matter = present.matter(id)
    // A session can still report after its call is over: what it says then is dropped before it
    // reaches the store or the mesh.
    const whileCurrent =
      <Heard extends unknown[]>(hear: (...heard: Heard) => void) =>
      (...heard: Heard) => {
        if (matter.current) hear(...heard)
      }
    const iceServers = await matter.still(service.getCallIceServers())
    // Awaited without `matter.still`: media that arrives too late must be in hand here to be
    // closed. Only then does `matter.check()` end the opening.
    const made = await openMedia({
      iceServers,
      mediaKind,
      outgoing: isRingingOthers(),
      isCurrent: () => matter.current,
      onIceCandidate: whileCurrent(onIceCandidate),
      onConnectionState: whileCurrent(onConnectionState),
      onLocalVideoStream: whileCurrent((key) => store.setState({ localVideoStreamURL: key })),
      onRemoteVideoStream: whileCurrent(showRemoteVideo),
    })
    if (!matter.current) inBackground(made.close())
    matter.check()
    session = made
    // Read after the waits, so that a microphone or camera switched during the opening keeps its
    // latest setting.
    const { muted, cameraEnabled } = store.getState()
    made.setMuted(muted)
    made.setCameraEnabled(cameraEnabled)
    if (!isRingingOthers()) tones.stopCallTones() // somebody answered meanwhile
    return made
  }

  return {
    session: () => session,
    async open(wanted: AudioCall): Promise<CallMediaSession> {
      if (session) return session
      if (opening) return opening
      const mine = open(wanted).finally(() => {
        // After `forgetOpening` or `close` a newer opening may stand here, and an older one that
        // settles late must not clear it.
        if (opening === mine) opening = undefined
      })
      opening = mine
      return mine
    },
    forgetOpening: () => void (opening = undefined),
    async close() {
      // Taken out before the wait: an `open` that comes during the closing starts anew and isn't
      // given a session on its way out.
      const closing = session
      session = null
      opening = undefined
      tones.stopCallTones()
      store.setState({ localVideoStreamURL: null, remoteVideoStreams: {} })
      await closing?.close().catch(() => {})
    },
  }
}
