import { expect, test } from 'vitest'
import type { MessageBoxOptions } from 'electron'
import { createCallPermissions } from './callPermissions.ts'
import { createNotificationPermissions } from './notificationPermissions.ts'
import type { NotificationSettings } from './notificationPermissions.ts'

/** A Mac whose owner answers each question of the system as `access` says. */
function mac(access: Record<string, boolean>, platform: NodeJS.Platform = 'darwin') {
  const events: string[] = []
  // Empty at first, so each device reads as 'not-determined' until the system has asked for it.
  // The stored answer then serves later requests without a second question.
  const status: Record<string, 'granted' | 'denied'> = {}
  const calls = createCallPermissions({
    platform,
    media: {
      getMediaAccessStatus: (device) => status[device] ?? 'not-determined',
      async askForMediaAccess(device) {
        events.push(`system asks for ${device}`)
        // Keeps the question open for a few milliseconds, so that a second request or a timer can
        // come in between.
        await new Promise((resolve) => setTimeout(resolve, 5))
        status[device] = access[device] ? 'granted' : 'denied'
        return access[device]
      },
    },
    async ask({ message }) {
      events.push(message)
      // The first button, "open settings". A refusal therefore leads on to `openSettings`, which
      // logs the part of the address after the `?`.
      return 0
    },
    openSettings: async (address) => void events.push(address.split('?')[1]),
    beforeSetup: async () => {},
    unattended: false,
  })
  return { calls, events }
}
const caller = { isTrusted: () => true }

test('a video call never takes over the answer to an audio call', async () => {
  const { calls, events } = mac({ microphone: true, camera: false })
  expect(await Promise.all([calls.request(caller, 'audio'), calls.request(caller, 'video')])).toEqual([
    true,
    false,
  ])
  // The microphone shows up once: the video call waits for the audio call, finds the microphone
  // granted and asks only for the camera.
  expect(events).toEqual([
    'system asks for microphone',
    'system asks for camera',
    'Разрешите Talvek доступ к камере',
    'Privacy_Camera',
  ])
})

test('the set-up asks for both devices, once', async () => {
  const { calls, events } = mac({ microphone: false, camera: false })
  // Both calls share one promise. The refused microphone doesn't end the loop, hence two questions
  // and not one.
  expect(await Promise.all([calls.setup(caller), calls.setup(caller)])).toEqual([false, false])
  expect(events.filter((event) => event.startsWith('system'))).toHaveLength(2)
})

test('a page that was left while the system asked gets and opens nothing', async () => {
  const { calls, events } = mac({ microphone: false })
  let left = false
  const answer = calls.request({ isTrusted: () => !left }, 'audio')
  // Fires before the 5 ms of the question are over: the caller is trusted when the system asks and
  // no longer when the answer comes, so no explanation follows.
  setTimeout(() => (left = true))
  expect(await answer).toBe(false)
  expect(events).toEqual(['system asks for microphone'])
})

test('other systems leave the question to the browser', async () => {
  const { calls, events } = mac({}, 'win32')
  expect(await calls.request(caller, 'video')).toBe(true)
  // An unknown kind is refused before the platform is looked at.
  expect(await calls.request(caller, 'screen')).toBe(false)
  expect(events).toEqual([])
})

/**
 * `settings` is what the add-on tells first, `afterAsking` what it tells once permission was
 * requested. Left out, asking changes nothing; `undefined` for `settings` means no add-on.
 */
function notices(settings: NotificationSettings | undefined, afterAsking = settings) {
  const asked: MessageBoxOptions[] = []
  const opened: string[] = []
  const notifications = createNotificationPermissions({
    addOn: settings && {
      getSettings: async () => settings!,
      requestPermission: async () => void (settings = afterAsking),
    },
    // `push` returns the new length, at least 1, so `&& 0` makes the answer the first button.
    ask: async (dialog) => asked.push(dialog) && 0,
    openSettings: async (address) => void opened.push(address),
    onChange() {},
  })
  return { notifications, asked, opened }
}
const enabled = { authorization: 'authorized', alerts: true, sounds: false }

test('notices that work are never asked about, unless somebody asks', async () => {
  const { notifications, asked } = notices(enabled)
  await notifications.check()
  expect(asked).toEqual([])
  await notifications.check(true)
  expect(asked[0]).toMatchObject({
    message: 'Уведомления включены',
    detail: expect.stringContaining('Звук: выключен'),
  })
  expect(notifications.label()).toBe('Уведомления: включены')
})

test('notices that do not work are asked about once, and a yes is enough', async () => {
  const { notifications, asked, opened } = notices(
    { authorization: 'not-determined', alerts: false, sounds: false },
    enabled,
  )
  await notifications.check()
  expect(notifications.label()).toBe('Уведомления: включены')
  // After the yes the second reading finds notices enabled, and the run ends before the settings
  // pane.
  expect(opened).toEqual([])
  await notifications.check()
  expect(asked).toHaveLength(1)
})

test('without the add-on the person is sent to the settings', async () => {
  const { notifications, asked, opened } = notices(undefined)
  await notifications.check()
  expect(asked[0].message).toBe('Проверьте уведомления Talvek')
  expect(opened).toHaveLength(1)
  expect(notifications.label()).toBe('Уведомления: статус недоступен')
})
