/*
 * Keeps the last known state of the macOS notification permission and turns it into a label and,
 * where needed, into dialogs. `check` starts a run that reads the state, decides whether to ask,
 * and follows a yes to the system's own prompt or to the settings pane. The state, the current run
 * and the note that somebody was asked are shared by all calls. After each reading `onChange`
 * tells the owner that the label may differ.
 */
import type { MessageBoxOptions } from 'electron'

export type NotificationSettings = { authorization: string; alerts: boolean; sounds: boolean }

/** What the macOS add-on offers. */
export type NotificationAddOn = {
  getSettings: () => Promise<NotificationSettings>
  requestPermission: () => Promise<unknown>
}

/**
 * Also the state before the first reading, so the label starts as "status unavailable".
 */
const unknown: NotificationSettings = { authorization: 'unknown', alerts: false, sounds: false }

const SETTINGS_PANE = 'x-apple.systempreferences:com.apple.preference.notifications'
const OPEN_SETTINGS = 'Открыть настройки'
const ADVICE =
  'Откройте «Уведомления» → Talvek и включите допуск уведомлений и баннеры. ' +
  'После возвращения Talvek проверит статус снова.'

/** Whether macOS shows our notices, told in the tray, with help for those who want it. */
export function createNotificationPermissions(options: {
  /** Undefined when the add-on is missing. */
  addOn: NotificationAddOn | undefined
  /** Answers the index of the chosen button; 1 when there is no window to ask on. */
  ask: (options: MessageBoxOptions) => Promise<number>
  openSettings: (address: string) => Promise<void>
  onChange: () => void
}) {
  let settings = unknown
  let running: Promise<void> | undefined
  let askedBefore = false

  async function read() {
    // A missing add-on gives undefined and a rejected reading gives `unknown`; both end as
    // `unknown`, and `settings` is never undefined.
    settings = (await options.addOn?.getSettings().catch(() => unknown)) ?? unknown
    options.onChange()
  }

  // In each dialog button 0 is the step forward and button 1 the way out, which `cancelId` relies
  // on. A new dialog has to keep that order.
  const ask = (dialog: MessageBoxOptions) =>
    options.ask({ title: 'Уведомления Talvek', defaultId: 0, cancelId: 1, noLink: true, ...dialog })

  async function run(manual: boolean) {
    // Read first, so the label is brought up to date even when no question follows.
    await read()
    if (!manual && (isEnabled(settings) || askedBefore)) return
    // Set before the answer is known, so "later" counts too. A manual check sets it as well, and
    // automatic ones then stay silent.
    askedBefore = true
    if ((await ask(question(settings))) !== 0) return
    // The system's prompt is used only while nothing has been decided. In other states, 'denied'
    // for one, a yes goes straight to the settings pane.
    if (settings.authorization === 'not-determined') {
      await options.addOn?.requestPermission().catch(() => {})
      await read()
      if (isEnabled(settings)) return
      const choice = await ask({
        type: 'info',
        message: 'Уведомления пока не включены',
        detail: 'Разрешение можно изменить в системных настройках: «Уведомления» → Talvek.',
        buttons: [OPEN_SETTINGS, 'Позже'],
      })
      if (choice !== 0) return
    }
    await options.openSettings(SETTINGS_PANE).catch(() => {})
  }

  return {
    label: () => `Уведомления: ${notificationStatus(settings)}`,

    /** Asks at most once in a run by itself; `manual` always answers the person who clicked. */
    check(manual = false) {
      // Calls during a run get the same promise, so a focus event while a dialog is open doesn't
      // bring up a second one. Once the run is over, the next call reads anew.
      running ??= run(manual)
        .catch(() => {
          settings = unknown
          options.onChange()
        })
        .finally(() => (running = undefined))
      return running
    },
  }
}

const isEnabled = ({ authorization, alerts }: NotificationSettings) =>
  authorization === 'authorized' && alerts

function notificationStatus({ authorization, alerts }: NotificationSettings) {
  switch (authorization) {
    case 'denied':
      return 'выключены'
    case 'not-determined':
      return 'нужно разрешение'
    case 'provisional':
      return 'доставляются тихо'
    case 'authorized':
      return alerts ? 'включены' : 'без баннеров'
    default:
      return 'статус недоступен'
  }
}

function question(settings: NotificationSettings): MessageBoxOptions {
  // Only a manual check gets here with notices enabled; an automatic one has returned by then.
  if (isEnabled(settings))
    return {
      type: 'info',
      message: 'Уведомления включены',
      detail:
        `Разрешение macOS выдано. Звук: ${settings.sounds ? 'включён' : 'выключен'}. ` +
        'Режим «Фокусирование» может временно скрывать уведомления.',
      buttons: [OPEN_SETTINGS, 'Закрыть'],
    }
  if (settings.authorization === 'not-determined')
    return {
      type: 'question',
      message: 'Включить уведомления Talvek?',
      detail: 'Разрешите macOS показывать уведомления Talvek, чтобы не пропускать сообщения и звонки.',
      buttons: ['Включить', 'Позже'],
    }
  const unreadable = settings.authorization === 'unknown'
  return {
    type: 'question',
    message: unreadable
      ? 'Проверьте уведомления Talvek'
      : 'Уведомления Talvek выключены или доставляются без баннеров',
    detail: unreadable ? `Не удалось прочитать системное разрешение. ${ADVICE}` : ADVICE,
    buttons: [OPEN_SETTINGS, 'Позже'],
  }
}
