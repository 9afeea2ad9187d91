import { createClient, type SupabaseClient } from '@supabase/supabase-js'
import { fetchWithAuthDeadline } from './authDeadline.ts'
import { withFunctionErrors } from './functionErrors.ts'
import { createRenewing } from './renewing.ts'

type TextStore = {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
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
  const client = withFunctionErrors(
    createClient(url, key, {
      global: { fetch: (input, init) => renewing(input, init) },
      auth: {
        storageKey: `sb-${projectRef}-auth-token`,
        storage: {
          getItem: (name) => secure.get(name),
          setItem: (name, value) => secure.set(name, value),
          removeItem: (name) => secure.remove(name),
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
