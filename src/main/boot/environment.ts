/*
 * Gathers the page's storage, network, clock, notices and language into one plain object, from
 * which startServices builds accounts, messaging, calls and the rest. The backend and the cache
 * are null where there is no service or no desktop bridge, so whoever receives the object has to
 * check them.
 */
import { i18n } from '../../i18n/index.ts'
import type { CacheRequest } from '../../lib/bridge.ts'
import { startPageWorker } from '../../messaging/crypto/bulk/pageWorker.ts'
import { appState } from '../../page/appState.ts'
import { AI_PLATFORM_ENABLED } from '../../page/navigation/switches.ts'
import { notices } from '../../page/notices/index.ts'
import {
  desktopBridge,
  getSecureItem,
  keyValue,
  removeSecureItem,
  setSecureItem,
} from '../../page/storage/index.ts'
import { isSupabaseConfigured, supabase } from './supabase.ts'

/** Everything that accounts and messaging need from the page around them. */
export function createPageEnvironment() {
  const bridge = desktopBridge()
  return {
    backend: isSupabaseConfigured ? supabase : null,
    secure: { get: getSecureItem, set: setSecureItem, remove: removeSecureItem },
    keyValue,
    cache: bridge ? (request: CacheRequest) => bridge.cache(request) : null,
    fetch: globalThis.fetch.bind(globalThis),
    startSealingWorker: startPageWorker,
    now: Date.now,
    showsAiRooms: AI_PLATFORM_ENABLED,
    appState,
    notices,
    deviceName: bridge?.platform === 'windows' ? 'Talvek для Windows' : 'Компьютер',
    // A function, because the language can change after start-up; a plain value would stay at the
    // first one.
    language: () => i18n.language,
  }
}
