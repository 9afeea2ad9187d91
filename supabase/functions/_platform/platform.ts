// What a function may use of the place it runs in. On one machine the local service hands it over; on a hosted
// project `hosted.ts` makes it.
import type { Vault } from './vault.ts'

export type Row = Record<string, unknown>
export type Query = <T extends Row = Row>(sql: string, params?: unknown[]) => Promise<T[]>

export type EdgeFunction = (request: Request, platform: Platform) => Promise<Response>

export type Platform = {
  /** Where the service itself answers, without a path. */
  url: string
  /** Asks the service itself, by its full address. */
  fetch: (address: string, request: RequestInit) => Promise<Response>
  publicKey: string
  serviceKey: string
  /** The database with all rights: every rule is the function's own to check. */
  query: Query
  transaction: <T>(run: (query: Query) => Promise<T>) => Promise<T>
  media: MediaStore
  vault: Vault
  /** Where the function `cloud` answers: what strangers' programs and plain downloads know of the service. */
  cloudUrl: string
  /** Goes on after the answer, which nobody waits for: a failure is only reported. */
  afterwards: (work: () => Promise<unknown>) => void
  /** The service is being closed: whatever takes long breaks off, and is taken up again. */
  ending: AbortSignal
  setting: (name: string) => string | undefined
  /** Where no gateway brings texts, somebody has to be told which one is awaited. */
  awaitText?: (text: { from: string; to: string; text: string }) => void
  /** The network address that asks. */
  addressOf: (request: Request) => string
}

/** Sealed files in parts, reached by signed addresses. */
export type MediaStore = {
  uploadUrls: (file: StoredFile) => Promise<string[]>
  downloadUrls: (files: StoredFile[]) => Promise<string[][]>
  /** Bytes of each part that is there, by its number. */
  sizes: (path: string) => Promise<Map<number, number>>
  /** Bytes that the service itself takes and gives, a part of a few megabytes at a time. */
  write: (path: string, part: number, bytes: Uint8Array<ArrayBuffer>) => Promise<void>
  /** Nothing for a part that isn't there. */
  read: (path: string, part: number) => Promise<Uint8Array<ArrayBuffer> | undefined>
  remove: (paths: string[]) => Promise<void>
}

/** `partSize`: bytes of every part but the last. `seconds`: how long its addresses are good. */
export type StoredFile = { path: string; byteSize: number; partSize: number; seconds: number }
