import type { SupabaseClient } from '@supabase/supabase-js'
import { watchFeed } from '../../../service/feed.ts'
import type { AppState } from '../../../service/surroundings.ts'

/** Functions of the service refuse with an error, or with an answer that holds one. */
export const createAskFunction = (backend: SupabaseClient | null) =>
  async function askFunction(name: string, body: object): Promise<Partial<Record<string, unknown>>> {
    if (!backend) throw new Error('Supabase is not configured')
    const { data, error } = await backend.functions.invoke<Partial<Record<string, unknown>>>(name, {
      body,
    })
    if (error) throw error
    const refusal = data?.['error']
    if (typeof refusal === 'string' && refusal) throw new Error(refusal)
    return data ?? {}
  }

/** Tells that something in a room may have changed, also after a time in which nothing was heard. */
export const createWatchRoom =
  ({ backend: client, appState }: { backend: SupabaseClient | null; appState: AppState }) =>
  (
    table: string,
    roomId: string,
    changed: () => void,
    event: '*' | 'INSERT' | 'UPDATE' = '*',
  ): (() => void) => {
    if (!client) return () => {}
    const filter = { schema: 'public', table, filter: `conversation_id=eq.${roomId}` }
    return watchFeed({
      client,
      appState,
      name: table.replaceAll('_', '-'),
      bind: (channel) => channel.on('postgres_changes', { ...filter, event: event as '*' }, () => changed()),
      subscribed: changed,
    })
  }
