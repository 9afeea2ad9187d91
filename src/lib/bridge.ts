// The one place that names what goes between the page and the shell: channels, members, records.

export const channels = {
  secureGet: 'ruvo:secure-get',
  secureSet: 'ruvo:secure-set',
  secureRemove: 'ruvo:secure-remove',
  updateBusy: 'ruvo:update-busy',
  cache: 'ruvo:cache',
  callPermissions: 'ruvo:call-permissions',
  setupPermissions: 'ruvo:setup-permissions',
  saveMedia: 'ruvo:save-media',
  takeCloudLink: 'talvek:take-cloud-link',
  // From the shell to the page.
  cloudLink: 'talvek:cloud-link',
  windowShown: 'talvek:window-shown',
} as const

/** The element that covers the page until it calls `ready`. */
export const LAUNCH_OVERLAY_ID = 'ruvo-desktop-launch'

/** An attribute of the page's root while the window is hidden, and the event that tells of its change. */
export const WINDOW_HIDDEN = 'data-window-hidden'

/** A function that the page leaves here for the shell, which calls it before it quits and waits a moment. */
export const SAY_GOODBYE = 'talvekSayGoodbye'

export type SqlValue = null | string | number
export type CacheWrite = { statement: string; params: SqlValue[] }
/** An entry of the outbox as it lies in its table. */
export type UnsentRow = { id: string; room: string; data: string; updated: number }

/** What the page may ask of the cache worker; which fields an operation reads depends on `op`. */
export type CacheRequest =
  /** With `unsent` it begins anew: these messages and their files are all that is left. */
  | { op: 'open'; actor: string; unsent?: UnsentRow[] }
  | { op: 'all'; token: string; statement: string; params: SqlValue[] }
  | { op: 'batch'; token: string; writes: CacheWrite[] }
  | { op: 'file'; token: string; id: string }
  /** The rows of these files, each with its address. One that was cut short counts as missing. */
  | { op: 'files'; token: string; ids: string[] }
  | { op: 'putFile'; token: string; id: string; bytes: Uint8Array }
  | { op: 'beginFile'; token: string; id: string }
  | { op: 'appendFile'; token: string; id: string; offset: number; bytes: Uint8Array }
  | { op: 'finishFile'; token: string; id: string; size: number }
  | { op: 'abortFile'; token: string; id: string }
  | { op: 'removeFile'; token: string; id: string }
  | { op: 'freeSpace'; token: string }
  | { op: 'close'; token: string; remove?: boolean }

export type CacheOperation = CacheRequest['op']

type MediaSavePayload =
  | { uri: string; fileName: string; mimeType?: string }
  | { bytes: Uint8Array; mimeType: string; fileName?: string }

export type MediaSaveResult = 'saved' | 'cancelled' | 'failed'

/** `ruvoDesktop`: everything that the page can ask of the shell. */
export type DesktopBridge = {
  readonly platform: 'macos' | 'windows'
  ready(): void
  takeCloudLink(): Promise<string | null>
  onCloudLink(callback: (path: string) => void): () => void
  requestCallPermissions(kind: 'audio' | 'video'): Promise<boolean>
  setupPermissions(): Promise<boolean>
  saveMedia(payload: MediaSavePayload): Promise<MediaSaveResult>
  cache(request: CacheRequest): Promise<unknown>
  setUpdateBusy(busy: boolean): Promise<void>
  secureGet(key: string): Promise<string | null>
  secureSet(key: string, value: string): Promise<void>
  secureRemove(key: string): Promise<void>
}

declare global {
  var ruvoDesktop: DesktopBridge | undefined
  var talvekSayGoodbye: (() => Promise<void>) | undefined
}
