import type { SupabaseClient } from '@supabase/supabase-js'
import { afterFirstPicture } from '../lib/work/firstPicture.ts'
import type { CloudClient } from './client/client.ts'
import type { VisibleState } from './client/whileVisible.ts'
import type { Cloud } from './CloudProvider.tsx'
import { createInbox } from './inbox/inbox.ts'

type Reach = {
  backend: SupabaseClient
  fetch: typeof globalThis.fetch
  origin: string
}

export function createCloud({ appState, ...reach }: Reach & { appState: VisibleState }): Cloud {
  const client = laterClient(reach)
  return { client, inbox: createInbox({ call: client.call, appState }) }
}

/** Neither its code nor its questions come before the first picture, which shows nothing of their answers. */
function laterClient(reach: Reach): CloudClient {
  // Holds the promise, not its result: questions asked while the code is still loading join the
  // same load instead of starting another.
  let client: Promise<CloudClient> | undefined
  async function load() {
    await afterFirstPicture()
    return (await import('./client/client.ts')).createCloudClient(reach)
  }
  const loaded = () => (client ??= load())

  return {
    call: async (...question) => (await loaded()).call(...question),
    assertSession: async (userId) => (await loaded()).assertSession(userId),
    upload: async (...file) => (await loaded()).upload(...file),
    download: async (fileId) => (await loaded()).download(fileId),
  }
}
