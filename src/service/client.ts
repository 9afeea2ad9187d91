import { createClient, type SupabaseClient } from '@supabase/supabase-js'
import { fetchWithAuthDeadline } from './authDeadline.ts'
import { withFunctionErrors } from './functionErrors.ts'
import { createRenewing } from './renewing.ts'

type TextStore = {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

/** Every request asks for the session: only the first one has to ask the shell, which decrypts it anew each time. */
function remembering(store: TextStore): TextStore {
  const known = new Map<string, Promise<string | null>>()
  function keep(name: string, value: Promise<string | null>) {
    known.set(name, value)
    value.catch(() => known.get(name) === value && known.delete(name))
    return value
  }
  /** After a failed change, what is stored counts. */
  async function change(name: string, changed: Promise<void>, value: string | null) {
    void keep(
      name,
      changed.then(
        () => value,
        () => store.get(name),
      ),
    )
    await changed
  }
  return {
    get: async (name) => known.get(name) ?? keep(name, store.get(name)),
    set: (name, value) => change(name, store.set(name, value), value),
    remove: (name) => change(name, store.remove(name), null),
  }
}

type Options = {
  url: string
  key: string
  /** The hosted project's reference: part of the name under which the session is kept. */
  projectRef: string
  /** Keeps the session. */
  secure: TextStore
  fetch?: typeof fetch
}

export function createBackendClient({
  url,
  key,
  projectRef,
  secure,
  fetch = fetchWithAuthDeadline,
}: Options): SupabaseClient {
  const sessions = remembering(secure)
  const client = withFunctionErrors(
    createClient(url, key, {
      global: { fetch: (input, init) => renewing(input, init) },
      auth: {
        storageKey: `sb-${projectRef}-auth-token`,
        storage: {
          getItem: (name) => sessions.get(name),
          setItem: (name, value) => sessions.set(name, value),
          removeItem: (name) => sessions.remove(name),
        },
        persistSession: true,
        autoRefreshToken: true,
        detectSessionInUrl: false,
      },
    }),
  )
  const renewing = createRenewing({ fetch, auth: client.auth })
  return client
}
