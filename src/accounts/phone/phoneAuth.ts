// Everything about phone numbers that the service is asked for. It alone decides when a request is over: clocks of
// computers may be wrong.
import type { SupabaseClient } from '@supabase/supabase-js'

import { i18n } from '../../i18n/index.ts'
import { FOR_PEOPLE } from '../../lib/refusals.ts'
import {
  fromBase64,
  KEY_BYTES,
  publicKeyOf,
  randomBytes,
  ready,
  toBase64,
} from '../../messaging/crypto/index.ts'
import type { DeviceIdentityStore } from '../../messaging/device/index.ts'
import { withRequestDeadline } from '../../service/deadlines.ts'
import { answer } from '../../service/requests.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { items } from '../storedItems.ts'
import type {
  PendingPhoneDeviceLogin,
  PhoneAuthCompletion,
  PhoneAuthTicket,
  PhoneContactsAnswer,
  PhoneRequestState,
} from './types.ts'

/** Carries the service's code, and says it in words. */
export class PhoneAuthRequestError extends Error {
  readonly code: string
  readonly hint = FOR_PEOPLE

  constructor(code: string) {
    const key = `phoneAuth.errors.${code}`
    super(i18n.t(i18n.exists(key) ? key : 'phoneAuth.errors.unavailable'))
    this.name = 'PhoneAuthRequestError'
    this.code = code
  }
}

export type PhoneAuth = ReturnType<typeof createPhoneAuth>

export function createPhoneAuth({
  backend,
  identity,
  secure,
  deviceName,
  language,
}: {
  backend: SupabaseClient
  identity: DeviceIdentityStore
  secure: TextStore
  deviceName: string
  language: () => string
}) {
  /** `userId`: only in the name of this person, who may have signed out meanwhile. */
  async function ask<T>(body: { action: string; [field: string]: unknown }, userId?: string): Promise<T> {
    if (userId) {
      const { data } = await backend.auth.getSession()
      if (data.session?.user.id !== userId) throw new PhoneAuthRequestError('unauthorized')
    }
    const { data, error } = await withRequestDeadline((signal) =>
      backend.functions.invoke<T>('phone-auth', { body, signal }),
    ).catch(() => {
      throw new PhoneAuthRequestError('unavailable')
    })
    // The body of a refusal holds its code, which the client hands on as the message.
    if (error) throw new PhoneAuthRequestError((error as Error).message)
    return data as T
  }

  const place = (linkUser?: string) => items.phoneRequest(linkUser ?? 'login')
  const clearTicket = (linkUser?: string) => secure.remove(place(linkUser))

  async function loadTicket(linkUser?: string): Promise<PhoneAuthTicket | undefined> {
    try {
      return (
        (JSON.parse((await secure.get(place(linkUser))) ?? 'null') as PhoneAuthTicket | null) ?? undefined
      )
    } catch {
      await clearTicket(linkUser) // unreadable: the next one begins anew
      return undefined
    }
  }

  return {
    getConfig: () => ask<{ enabled: boolean; recipient: string | null }>({ action: 'config' }),

    /** `linkUser`: whose number it shall be. Without one, somebody signs in. */
    async start(phone: string, linkUser?: string): Promise<PhoneAuthTicket> {
      await ready()
      // A pair of its own: the one on this computer may be somebody else's, and others may clear it meanwhile.
      const privateKey = randomBytes(KEY_BYTES)
      const ticket = await ask<PhoneAuthTicket>(
        {
          action: 'start',
          phone,
          purpose: linkUser ? 'link' : 'login',
          language: /^ru(-|$)/i.test(language()) ? 'ru' : 'en',
          deviceId: crypto.randomUUID(),
          publicKey: toBase64(publicKeyOf(privateKey)),
          deviceName,
        },
        linkUser,
      )
      const kept = { ...ticket, privateKey: linkUser ? undefined : toBase64(privateKey) }
      await secure.set(place(linkUser), JSON.stringify(kept))
      return kept
    },
    loadTicket,
    clearTicket,

    getStatus: ({ id, secret }: PhoneAuthTicket) =>
      ask<{ state: PhoneRequestState }>({ action: 'status', id, secret }),
    complete: ({ id, secret }: PhoneAuthTicket, linkUser?: string) =>
      ask<PhoneAuthCompletion>({ action: 'complete', id, secret }, linkUser),
    async cancel({ id, secret }: PhoneAuthTicket, linkUser?: string) {
      await ask({ action: 'cancel', id, secret }).catch((error: PhoneAuthRequestError) => {
        if (error.code !== 'expired') throw error
      })
      await clearTicket(linkUser)
    },

    /** Before the ticket's owner comes in: from now on its pair is this computer's. */
    async useKeys({ privateKey }: PhoneAuthTicket) {
      if (privateKey) await identity.setDeviceIdentity({ privateKey: fromBase64(privateKey) })
    },

    async completeOnboarding(name: string, userId: string) {
      await ask({ action: 'onboard', name }, userId)
    },
    getContacts: (userId: string, options: { phones?: string[]; discoverable?: boolean } = {}) =>
      ask<PhoneContactsAnswer>({ action: 'contacts', ...options }, userId),

    getPendingLogins: () =>
      answer<PendingPhoneDeviceLogin[] | null>(backend.rpc('pending_phone_device_logins')),
  }
}
