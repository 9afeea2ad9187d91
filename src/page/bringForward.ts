import { desktopBridge } from './storage/index.ts'

/** Shows the window and gives it the focus, wherever it is. The shell answers the page's own address with that. */
export function bringForward() {
  window.focus()
  if (desktopBridge()) window.open(location.origin)
}
