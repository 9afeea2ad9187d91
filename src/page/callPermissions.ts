import { desktopBridge } from './storage/secureItems.ts'

const REFUSED = {
  audio: 'Разрешите Talvek доступ к микрофону в настройках системы',
  video: 'Разрешите Talvek доступ к микрофону и камере в настройках системы',
}

/** Before every recording and call: on macOS only the shell can ask the system for microphone and camera. */
export async function prepareDesktopCallPermissions(kind: 'audio' | 'video'): Promise<void> {
  const bridge = desktopBridge()
  if (bridge && !(await bridge.requestCallPermissions(kind))) throw new Error(REFUSED[kind])
}
