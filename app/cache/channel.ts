import type { CacheOperation, CacheRequest } from '../../src/lib/bridge.ts'
import type { Cache } from './index.ts'

const allowed: Record<CacheOperation, true> = {
  open: true,
  all: true,
  batch: true,
  file: true,
  files: true,
  putFile: true,
  beginFile: true,
  appendFile: true,
  finishFile: true,
  abortFile: true,
  removeFile: true,
  freeSpace: true,
  close: true,
}

export function denyCacheRequest(): never {
  throw new Error('cache_request_denied')
}

/** What the page may ask of the cache: everything but where the files lie. */
export function answerCacheRequest(cache: Cache, request: unknown) {
  return isCacheRequest(request) ? cache.request(request) : denyCacheRequest()
}

/** Only the operation is checked here; the worker checks each field that it reads. */
const isCacheRequest = (value: unknown): value is CacheRequest =>
  typeof value === 'object' &&
  value !== null &&
  'op' in value &&
  typeof value.op === 'string' &&
  Object.hasOwn(allowed, value.op)
