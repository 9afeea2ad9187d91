import type { SupabaseClient } from '@supabase/supabase-js'

import { answer } from '../../service/requests.ts'
import type { AppState, TextStore } from '../../service/surroundings.ts'
import { tables } from '../backend/names.ts'
import { toBase64 } from '../crypto/index.ts'
import { createDeviceIds } from './deviceId.ts'
import type { DeviceIdentity, DeviceIdentityStore } from './deviceIdentity.ts'
import { RemoteDeviceSignedOutError } from './signedOut.ts'

/** A mark that comes late is worth nothing. */
const PRESENCE_MS = 4_000
/** The service reads this time as "not there". */
const INACTIVE = new Date(0).toISOString()

export type LocalDeviceIdentity = { id: string; identity: DeviceIdentity }

export type ThisDevice = ReturnType<typeof createThisDevice>

/** This computer as the service knows it: one row for each account that signs in here. */
export function createThisDevice({
  backend,
  secure,
  identity,
  appState,
  deviceName,
  platform,
  language,
  now,
}: {
  backend: SupabaseClient | null
  secure: TextStore
  identity: DeviceIdentityStore
  appState: Pick<AppState, 'isForeground'>
  deviceName: string
  platform: 'desktop' | 'web'
  language: () => string
  now: () => number
}) {
  const ids = createDeviceIds({ secure })
  const registering = new Map<string, Promise<LocalDeviceIdentity | null>>()
  const marking = new Map<string, Promise<void>>()

  const presenceTime = () => (appState.isForeground() ? new Date(now()).toISOString() : INACTIVE)

  async function getLocalDeviceIdentity(userId: string): Promise<LocalDeviceIdentity> {
    const [id, pair] = await Promise.all([
      ids.getOrCreateDeviceId(userId),
      identity.getOrCreateDeviceIdentity(),
    ])
    return { id, identity: pair }
  }

  /** Changes this computer's row unless it was signed out; answers whether there was one to change. */
  async function updateRow(
    client: SupabaseClient,
    userId: string,
    id: string,
    values: Record<string, unknown>,
    ms?: number,
  ) {
    const query = client.from(tables.devices).update(values).eq('id', id).eq('user_id', userId)
    const changed = await answer<unknown[]>(query.is('signed_out_at', null).select('id'), ms)
    return changed.length > 0
  }

  /** Throws when the row is there but signed out. */
  async function rowExists(client: SupabaseClient, userId: string, id: string, ms?: number) {
    const query = client.from(tables.devices).select('signed_out_at').eq('id', id).eq('user_id', userId)
    const [row] = await answer<{ signed_out_at: string | null }[]>(query, ms)
    if (row?.signed_out_at) throw new RemoteDeviceSignedOutError()
    return row !== undefined
  }

  async function register(userId: string): Promise<LocalDeviceIdentity | null> {
    if (!backend) return null
    const local = await getLocalDeviceIdentity(userId)
    const values = {
      name: deviceName,
      platform,
      notification_language: language(),
      public_key: toBase64(local.identity.publicKey),
      last_seen_at: presenceTime(),
    }
    if (await updateRow(backend, userId, local.id, values)) return local
    if (await rowExists(backend, userId, local.id)) return local
    const row = { id: local.id, user_id: userId, ...values, signed_out_at: null }
    try {
      await answer(backend.from(tables.devices).insert(row))
    } catch (error) {
      // An insert whose answer was lost left the row we wanted.
      if (!(await rowExists(backend, userId, local.id))) throw error
    }
    return local
  }

  /** Callers at the same time share one registration: two would both try to insert the row. */
  function ensureDeviceRegistered(userId: string): Promise<LocalDeviceIdentity | null> {
    let pending = registering.get(userId)
    if (!pending) {
      pending = register(userId).finally(() => registering.delete(userId))
      registering.set(userId, pending)
    }
    return pending
  }

  /** In call order for each person, so that a late heartbeat never undoes a newer "not there". */
  function mark(userId: string, work: () => Promise<void>): Promise<void> {
    const run = (marking.get(userId) ?? Promise.resolve()).then(work, work)
    const settled = run.catch(() => {})
    marking.set(userId, settled)
    void settled.then(() => {
      if (marking.get(userId) === settled) marking.delete(userId)
    })
    return run
  }

  return {
    ...ids,
    isDeviceForeground: () => appState.isForeground(),
    getLocalDeviceIdentity,
    ensureDeviceRegistered,

    /** The heartbeat. Makes the row anew when the service lost it. */
    touchDevicePresence: (userId: string) =>
      mark(userId, async () => {
        if (!backend) return
        const id = await ids.getOrCreateDeviceId(userId)
        const values = { last_seen_at: presenceTime(), notification_language: language() }
        if (await updateRow(backend, userId, id, values, PRESENCE_MS)) return
        await rowExists(backend, userId, id, PRESENCE_MS)
        await ensureDeviceRegistered(userId)
      }),

    markDeviceInactive: (userId: string) =>
      mark(userId, async () => {
        const id = await ids.getLocalDeviceId(userId)
        if (backend && id) await updateRow(backend, userId, id, { last_seen_at: INACTIVE }, PRESENCE_MS)
      }),

    /** The ordinary sign-out of this computer. Its failure is thrown: the row must not stay signed in. */
    async markDeviceSignedOut(userId: string) {
      const id = await ids.getLocalDeviceId(userId)
      if (!backend || !id) return
      await answer(backend.from('device_voip_tokens').delete().eq('device_id', id).eq('user_id', userId))
      const values = {
        signed_out_at: new Date(now()).toISOString(),
        last_seen_at: INACTIVE,
        push_token: null,
      }
      await answer(backend.from(tables.devices).update(values).eq('id', id).eq('user_id', userId))
    },
  }
}
