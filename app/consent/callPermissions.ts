import type { MessageBoxOptions, SystemPreferences } from 'electron'
import type { Caller } from '../trust/calls.ts'

type Device = 'microphone' | 'camera'

const devices: Record<string, Device[]> = { audio: ['microphone'], video: ['microphone', 'camera'] }
const names: Record<Device, string> = { microphone: 'микрофону', camera: 'камере' }
const panes: Record<Device, string> = {
  microphone: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Microphone',
  camera: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Camera',
}

/** Microphone and camera for calls. Only macOS guards them; elsewhere the answer is yes at once. */
export function createCallPermissions(options: {
  platform: NodeJS.Platform
  media: Pick<SystemPreferences, 'getMediaAccessStatus' | 'askForMediaAccess'>
  /** Answers the index of the chosen button. */
  ask: (options: MessageBoxOptions) => Promise<number>
  openSettings: (address: string) => Promise<void>
  beforeSetup: () => Promise<void>
  /** A run without anybody in front of the screen: no prompts, no devices. */
  unattended: boolean
}) {
  let queue: Promise<unknown> = Promise.resolve()
  let setup: Promise<boolean> | undefined

  /** One request at a time, so that a video call never takes over the answer to an audio call. */
  function enqueue(work: () => Promise<boolean>) {
    const done = queue.then(work).catch(() => false)
    queue = done
    return done
  }

  async function isGranted(device: Device, caller: Caller) {
    if (!caller.isTrusted()) return false
    let status = options.media.getMediaAccessStatus(device)
    if (status === 'not-determined')
      status = (await options.media.askForMediaAccess(device)) ? 'granted' : 'denied'
    return status === 'granted'
  }

  async function explain(device: Device, caller: Caller) {
    const choice = await options.ask({
      type: 'info',
      title: 'Разрешения Talvek',
      message: `Разрешите Talvek доступ к ${names[device]}`,
      detail:
        'Откройте «Конфиденциальность и безопасность», включите доступ для Talvek и перезапустите приложение.',
      buttons: ['Открыть настройки', 'Отмена'],
      defaultId: 0,
      cancelId: 1,
    })
    if (choice === 0 && caller.isTrusted()) await options.openSettings(panes[device]).catch(() => {})
  }

  const guarded = options.platform === 'darwin' && !options.unattended

  async function request(caller: Caller, kind: unknown) {
    const wanted = typeof kind === 'string' && Object.hasOwn(devices, kind) && devices[kind]
    if (!wanted) return false
    if (!guarded) return !options.unattended
    return enqueue(async () => {
      for (const device of wanted) {
        if (await isGranted(device, caller)) continue
        if (caller.isTrusted()) await explain(device, caller)
        return false
      }
      return caller.isTrusted()
    })
  }

  /** Once after sign-in: every device is asked for, also when the first one is refused. */
  async function setupOnce(caller: Caller) {
    if (!guarded) return !options.unattended
    setup ??= enqueue(async () => {
      if (!caller.isTrusted()) return false
      await options.beforeSetup()
      let all = true
      for (const device of devices.video) {
        if (await isGranted(device, caller)) continue
        all = false
        if (caller.isTrusted()) await explain(device, caller)
      }
      return all && caller.isTrusted()
    })
    return setup
  }

  return { request, setup: setupOnce }
}
