// The media of calls, made for this page.
import { prepareDesktopCallPermissions } from '../../page/callPermissions.ts'
import { desktopBridge } from '../../page/storage/secureItems.ts'
import { canUseNativeAudioCalls } from './available.ts'
import { createCallMedia } from './session.ts'
import { createCallTones } from './tones.ts'

/** One ring for the whole page. */
export const tones = createCallTones(() => new AudioContext())

/**
 * Ties the media session to the devices of the browser; the ring it stops and starts is the one
 * shared by the page.
 */
export const createCallMediaSession = createCallMedia(
  {
    available: canUseNativeAudioCalls,
    permit: prepareDesktopCallPermissions,
    // Looked up at the call and not on import, so the module also loads where mediaDevices doesn't
    // exist.
    capture: (constraints) => navigator.mediaDevices.getUserMedia(constraints),
    connect: (configuration) => new RTCPeerConnection(configuration),
    inShell: () => !!desktopBridge(),
  },
  tones,
)

export type { CallTones, OpenCallMediaSession } from './types.ts'
