// What the computer around the page does for those who talk to the service.

/** Keeps texts under keys; what isn't there reads as null. */
export type TextStore = {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

export type AppState = {
  /** The application runs in front or hidden in the tray, but isn't suspended. */
  isActive(): boolean
  /** The window is visible and has the input focus. */
  isForeground(): boolean
  /** Called when either answer may have changed, and when the network came back. */
  observe(listener: (change: 'active' | 'inactive' | 'focus' | 'online') => void): () => void
}
