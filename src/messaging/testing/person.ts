// One person at one computer, in plain Node: the real client, the real cache worker, and a network, a window
// and a power switch that a test can play with.
import { createClient, type SupabaseClient } from '@supabase/supabase-js'

import { startCache } from '../../../app/cache/index.ts'
import type { Service } from '../../../dev/service/index.ts'
import type { CacheRequest } from '../../lib/bridge.ts'
import { withFunctionErrors } from '../../service/functionErrors.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { createTestAppState, type TestAppState } from '../../service/testing/appState.ts'
import { createNetwork, type Network } from '../../service/testing/network.ts'
import { createMemoryStore } from '../../service/testing/stores.ts'
import type { Environment, Notices } from '../environment.ts'
import { fetchMedia } from './mediaScheme.ts'

export type Person = {
  userId: string
  handle: string
  environment: Environment & { backend: SupabaseClient }
  network: Network
  appState: TestAppState
  disk: Disk
  /** Notices shown so far. */
  notices: Notice[]
  openChat(conversationId: string | null): void
  /** Ends the application at once, in the middle of whatever is going on. */
  kill(): Promise<void>
  /** The same person at the same computer, after the application was ended and started again. */
  restart(): Promise<Person>
  /** The same person at another computer. */
  anotherComputer(directory: string): Promise<Person>
}

const SESSION = 'sb-test-auth-token'
const PASSWORD = 'test-password'

type Notice = Parameters<Notices['messageArrived']>[0]

/** What stays on the disk when the application ends. */
type Disk = {
  secure: ReturnType<typeof createMemoryStore>
  keyValue: ReturnType<typeof createMemoryStore>
  /** Nothing more can be written into the cache. */
  isFull?: boolean
}
const WRITES: CacheRequest['op'][] = ['batch', 'putFile', 'beginFile', 'appendFile']

export async function createPerson({
  service,
  directory,
  handle = `p${crypto.randomUUID().slice(0, 8)}`,
  password,
  disk = { secure: createMemoryStore(), keyValue: createMemoryStore() },
  now = Date.now,
}: {
  service: Pick<Service, 'url' | 'publicKey'>
  /** Holds this computer's cache: one folder for each person. */
  directory: string
  /** The name to register under; a computer that knows its session already keeps it. */
  handle?: string
  /** Signs in to an existing profile. */
  password?: string
  disk?: Disk
  now?: () => number
}): Promise<Person> {
  let alive = true
  const never = new Promise<never>(() => {})
  /** A killed process does nothing any more: whatever it asks for is never answered. */
  const living =
    <A extends unknown[], R>(call: (...args: A) => Promise<R>) =>
    async (...args: A): Promise<R> => {
      if (!alive) return never
      try {
        const result = await call(...args)
        return alive ? result : await never
      } catch (error) {
        if (!alive) return never
        throw error
      }
    }
  const livingStore = (store: TextStore): TextStore => ({
    get: living((key) => store.get(key)),
    set: living((key, value) => store.set(key, value)),
    remove: living((key) => store.remove(key)),
  })

  const network = createNetwork()
  const appState = createTestAppState()
  const cache = startCache({ directory })
  const secure = livingStore(disk.secure)
  const notices: Notice[] = []
  let openConversation: string | null = null

  const fetchAnything = living((input: RequestInfo | URL, init?: RequestInit) => {
    const url = String(input instanceof Request ? input.url : input)
    if (url.startsWith('ruvo-media:')) return fetchMedia(cache, url, init)
    return url.startsWith('blob:') ? fetch(input, init) : network.fetch(input, init)
  })

  const backend = withFunctionErrors(
    createClient(service.url, service.publicKey, {
      global: { fetch: fetchAnything },
      realtime: { transport: network.Socket },
      auth: {
        storageKey: SESSION,
        storage: {
          getItem: (key) => secure.get(key),
          setItem: (key, value) => secure.set(key, value),
          removeItem: (key) => secure.remove(key),
        },
        detectSessionInUrl: false,
      },
    }),
  )

  // By itself the client repeats reads for seven seconds: a test of a bad network would mostly wait.
  Object.assign(Reflect.get(backend, 'rest') as object, { retry: false })

  async function signIn() {
    if (password) await signInWithPassword(backend, handle, password)
    const known = await backend.auth.getSession()
    if (known.data.session) return known.data.session.user.id
    const data = { handle, display_name: handle, ruvo_entry_version: 1 }
    const { data: made, error } = await backend.auth.signInAnonymously({ options: { data } })
    if (error) throw error
    return made.user!.id
  }
  const userId = await signIn()

  const environment = {
    backend,
    secure,
    showsAiRooms: true,
    keyValue: livingStore(disk.keyValue),
    cache: living(async (request: CacheRequest) => {
      if (disk.isFull && WRITES.includes(request.op)) throw new Error('cache_operation_failed')
      return disk.isFull && request.op === 'freeSpace' ? 0 : cache.request(request)
    }),
    fetch: fetchAnything,
    now,
    appState,
    notices: {
      isConversationOpen: (id) => id === openConversation && appState.isForeground(),
      activeConversation: () => openConversation,
      messageArrived: async (notice) => void notices.push(notice),
      dismiss: () => {},
    },
    deviceName: 'Компьютер',
    language: () => 'ru',
  } satisfies Environment

  async function kill() {
    alive = false
    network.close()
    await backend.auth.stopAutoRefresh()
    void backend.realtime.disconnect()
    await cache.stop()
  }

  return {
    userId,
    handle,
    environment,
    network,
    appState,
    disk,
    notices,
    openChat: (conversationId: string | null) => void (openConversation = conversationId),
    kill,
    async restart() {
      await kill()
      return createPerson({ service, directory, handle, disk, now })
    },
    async anotherComputer(otherDirectory) {
      const secret = disk.secure.values.get(PASSWORD) ?? (await protect(backend, userId, handle))
      disk.secure.values.set(PASSWORD, secret)
      return createPerson({ service, directory: otherDirectory, handle, password: secret, now })
    },
  }
}

async function signInWithPassword(client: SupabaseClient, handle: string, password: string) {
  const { data, error } = await client.functions.invoke('profile-password-login', {
    body: { handle, password },
  })
  if (error) throw error
  await client.auth.setSession({ access_token: data.accessToken, refresh_token: data.refreshToken })
}

/** Gives the profile a password, without which no second computer can sign in. */
async function protect(client: SupabaseClient, userId: string, handle: string): Promise<string> {
  const password = crypto.randomUUID()
  const backup = {
    version: 1,
    algorithm: '-',
    kdf: '-',
    kdf_iterations: 1,
    salt: `${'s'.repeat(22)}==`,
    ciphertext: '-',
  }
  const row = { user_id: userId, ...backup, nonce: '-', aad: '-', updated_at: new Date().toISOString() }
  await client.from('profile_key_backups').upsert(row).throwOnError()
  const { error } = await client.functions.invoke('protect-profile', {
    body: { password, stableAlias: true },
  })
  if (error) throw error
  await signInWithPassword(client, handle, password) // the new password ended the old session
  return password
}
