// The computers and phones of one profile.
import type { SupabaseClient } from '@supabase/supabase-js'

import type { ThisDevice } from '../../messaging/device/index.ts'
import { isMissingFunction } from '../../service/errors.ts'
import { answer } from '../../service/requests.ts'
import type { LinkedDevice } from './types.ts'

type Row = { id: string; name: string | null; last_seen_at: string | null }

/**
 * Stands for a device without a recorded visit, so that lastSeenAt is always a string. The direct
 * sign-out below writes the same value.
 */
const NEVER = '1970-01-01T00:00:00.000Z'
/**
 * Tested against the trimmed, lower-cased name, so small letters are enough here. It matches
 * anywhere in the name: "Chrome on Windows" counts as a desktop.
 */
const DESKTOP = /windows|desktop|browser|linux|mac|компьютер|браузер/

export type LinkedDevices = ReturnType<typeof createLinkedDevices>

export function createLinkedDevices({ backend, device }: { backend: SupabaseClient; device: ThisDevice }) {
  const rows = () => backend.from('devices')

  return {
    async getLinkedProfileDevices(userId: string): Promise<LinkedDevice[]> {
      const current = await device.getOrCreateDeviceId(userId)
      const signedIn = rows().select('id,name,last_seen_at').eq('user_id', userId).is('signed_out_at', null)
      const found = await answer<Row[]>(signedIn.order('last_seen_at', { ascending: false }))
      return found.map(({ id, name, last_seen_at }) => ({
        id,
        name: name?.trim() || 'Talvek',
        lastSeenAt: last_seen_at ?? NEVER,
        isCurrent: id === current,
        isDesktop: DESKTOP.test(name?.trim().toLowerCase() ?? ''),
      }))
    },

    /** Its session ends at once, and it wipes itself as soon as it hears of it. */
    async remotelySignOutLinkedDevice(userId: string, deviceId: string): Promise<void> {
      const current = await device.getOrCreateDeviceId(userId)
      if (deviceId === current) throw new Error('Нельзя отключить текущее устройство с этого экрана')
      const parameters = { target_device_id: deviceId, current_device_id: current }
      // The database function goes first. Only an error that isMissingFunction recognises leads to
      // the direct update; any other goes on to the caller, so a refusal is not worked around.
      await answer(backend.rpc('remote_sign_out_device', parameters)).catch(async (error: unknown) => {
        if (!isMissingFunction(error)) throw error
        const ended = { signed_out_at: new Date().toISOString(), last_seen_at: NEVER, push_token: null }
        // Rows that are already signed out don't match, so an earlier sign-out keeps its time.
        // Such a call, or one with a foreign id, gets an empty list back and ends in the error
        // below.
        const own = rows().update(ended).eq('user_id', userId).eq('id', deviceId).is('signed_out_at', null)
        const changed = await answer<unknown[]>(own.select('id'))
        if (!changed.length) throw new Error('Устройство уже отключено или не найдено')
      })
    },
  }
}
