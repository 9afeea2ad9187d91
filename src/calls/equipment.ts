// What this page has for calls, loaded with the first look at who calls.
import { prepareDesktopCallPermissions } from '../page/callPermissions.ts'
import type { CallEquipment } from './call/session.ts'
import { canUseNativeAudioCalls } from './media/available.ts'
import { createCallMediaSession, tones } from './media/index.ts'
import { createCallMesh } from './mesh/index.ts'

export const equipment: CallEquipment = {
  createCallMesh,
  openMedia: createCallMediaSession,
  tones,
  async permit(kind) {
    if (!canUseNativeAudioCalls()) throw new Error('Здесь нет того, чем звонят: доступа к микрофону и WebRTC')
    await prepareDesktopCallPermissions(kind)
  },
}
