import { appState } from '../appState.ts'
import { bringForward } from '../bringForward.ts'
import { desktopBridge } from '../storage/index.ts'
import { createNotices } from './notices.ts'

export type { Notices } from './notices.ts'

let openChat: (conversationId: string) => void = () => {}

/** The router, once it stands, takes over what a click on a message notice opens. */
export function onNoticeClick(open: (conversationId: string) => void) {
  openChat = open
}

async function allowed() {
  if (!('Notification' in globalThis)) return false
  if (Notification.permission === 'default') return (await Notification.requestPermission()) === 'granted'
  return Notification.permission === 'granted'
}

export const notices = createNotices({
  allowed,
  // Inside the shell the system shows the application's own icon.
  show: (title, options) =>
    new Notification(title, desktopBridge() ? options : { ...options, icon: '/favicon.ico' }),
  isFocused: appState.isForeground,
  focusWindow: bringForward,
  openChat: (conversationId) => openChat(conversationId),
})
