import { inBackground } from '../../lib/work/matter.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { CallActions } from '../types.ts'
import type { Current } from './current.ts'
import type { Switches } from './joined.ts'

type Controls = Omit<
  CallActions,
  'nativeCallsAvailable' | 'startCall' | 'acceptCall' | 'declineCall' | 'hangUp'
>

/** What people switch during a call. A session that is still being opened is told by the mesh once it is there. */
export function createControls({
  current,
  mesh,
  rememberSwitches,
}: {
  current: Current
  mesh: CallMesh
  rememberSwitches: (callId: string, switches: Switches) => Promise<void>
}): Controls {
  const ifCalling = (change: () => void) => () => {
    if (current.call()) change()
  }
  function turn(switches: Partial<Switches>) {
    current.set(switches)
    const { call, ...all } = current.read()
    if (call) inBackground(rememberSwitches(call.id, all))
  }
  return {
    minimizeCall: ifCalling(() => current.set({ minimized: true })),
    restoreCall: ifCalling(() => current.set({ minimized: false })),
    restoreCallAudio: ifCalling(() => mesh.session() && mesh.scheduleAudioRouteRestore()),
    toggleMuted: ifCalling(() => {
      const muted = !current.read().muted
      turn({ muted })
      mesh.session()?.setMuted(muted)
    }),
    // A computer has one pair of loudspeakers and one camera: there is nothing to switch to.
    toggleSpeaker: ifCalling(() => current.set({ speaker: !current.read().speaker })),
    switchCamera() {},
    toggleCamera: ifCalling(() => {
      if (current.call()?.mediaKind !== 'video') return
      const cameraEnabled = !current.read().cameraEnabled
      turn({ cameraEnabled })
      mesh.session()?.setCameraEnabled(cameraEnabled)
    }),
  }
}
