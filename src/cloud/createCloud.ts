import type { SupabaseClient } from '@supabase/supabase-js'
import { createCloudClient } from './client/client.ts'
import type { VisibleState } from './client/whileVisible.ts'
import type { Cloud } from './CloudProvider.tsx'
import { createInbox } from './inbox/inbox.ts'

export function createCloud({
  appState,
  ...reach
}: {
  backend: SupabaseClient
  fetch: typeof globalThis.fetch
  origin: string
  appState: VisibleState
}): Cloud {
  const client = createCloudClient(reach)
  return { client, inbox: createInbox({ call: client.call, appState }) }
}
