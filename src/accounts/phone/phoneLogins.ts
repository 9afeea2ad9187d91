// Asks whether it is oneself who opens the profile elsewhere with its number. Saying yes gives away every chat's key.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import { chained } from '../../lib/work/chained.ts'
import { errorText } from '../../ui/errorText.ts'
import type { Accounts } from '../verbs.ts'
import type { PendingPhoneDeviceLogin } from './types.ts'

const LOOK_EVERY_MS = 6_000

type PhoneLoginsState = {
  login?: PendingPhoneDeviceLogin | undefined
  isBusy: boolean
  error?: string | undefined
}

export type PhoneLogins = ReturnType<typeof createPhoneLogins>

/**
 * The `!` after `phone` and `links` checks nothing at run time: create this only where both are
 * there.
 */
export function createPhoneLogins({
  accounts: { phone, links },
  userId,
}: {
  accounts: Pick<Accounts, 'phone' | 'links'>
  userId: string
}) {
  const store = createStore<PhoneLoginsState>(() => ({ isBusy: false }))
  const { getState, setState: set } = store

  // Shows the first pending request alone; a null answer counts as none, which takes a shown one
  // away. While the same request stays first nothing is set, so the error of a failed decision
  // remains readable.
  async function look() {
    const [first] = (await phone!.getPendingLogins()) ?? []
    const { login, isBusy } = getState()
    // An answer under way during a decision is older than it.
    if (!isBusy && first?.requestId !== login?.requestId) set({ login: first, error: undefined })
  }

  async function decide(work: (requestId: string) => Promise<unknown>) {
    const { login, isBusy } = getState()
    if (!login || isBusy) return
    set({ isBusy: true, error: undefined })
    try {
      await work(login.requestId)
      // Reached only when the work went through. After a failure the request stays beside its
      // error, and can be decided again.
      set({ login: undefined })
    } catch (error) {
      set({ error: errorText(error, i18n.t('phoneAuth.errors.unavailable')) })
    }
    set({ isBusy: false })
  }

  return {
    store,
    follow: () => chained(LOOK_EVERY_MS, look),
    allow: () =>
      decide(async (requestId) => {
        // Fetched at the moment of the yes, since the offer may have changed since the last look.
        // Any state but "claimed" ends as an error, before anything is approved.
        const offer = await links!.getOwnedDeviceLink(requestId)
        if (offer.state !== 'claimed') throw new Error(i18n.t('phoneAuth.expired'))
        await links!.approveDeviceLinkOffer(userId, offer)
      }),
    reject: () => decide((requestId) => links!.cancelDeviceLinkOffer(requestId)),
  }
}
