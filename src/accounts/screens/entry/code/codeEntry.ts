import { createStore } from 'zustand/vanilla'

import { i18n } from '../../../../i18n/index.ts'
import { chained } from '../../../../lib/work/chained.ts'
import { codeOf } from '../../../../service/errors.ts'
import { errorText } from '../../../../ui/errorText.ts'
import {
  isCompleteLinkCode,
  linkCodeDigits,
  type DeviceLinkClaim,
  type DeviceLinks,
} from '../../../devices/index.ts'

/** One who waits looks at the screen: the answer should seem to come at once. */
const LOOK_EVERY_MS = 1_400

type CodeEntryState = {
  isOpen: boolean
  code: string
  /** From the press on the button until somebody is signed in. */
  isWaiting: boolean
  /** The code was right; the computer that shows it has yet to agree. */
  claim?: DeviceLinkClaim | undefined
  error?: string | undefined
}

export type CodeEntry = ReturnType<typeof createCodeEntry>

/** Signing in with a code that another computer shows. */
export function createCodeEntry({ links }: { links: DeviceLinks | null }) {
  const store = createStore<CodeEntryState>(() => ({ isOpen: false, code: '', isWaiting: false }))
  const set = store.setState

  const fail = (error: string) => set({ claim: undefined, isWaiting: false, error })

  async function look(claim: DeviceLinkClaim) {
    const isCurrent = () => store.getState().claim === claim
    if (!isCurrent() || !links) return
    try {
      const offer = await links.getClaimedDeviceLink(claim).catch((error: unknown) => {
        if (codeOf(error)) throw error
        return undefined // the line is down: a code counts once, so a new one would be needed
      })
      if (!offer || !isCurrent()) return
      if (offer.state === 'approved') await links.finishDeviceLink(claim, offer)
      // Whether the time is up is for the service to say: this computer's clock may be wrong.
      else if (offer.state === 'cancelled' || offer.state === 'consumed') fail(i18n.t('deviceLink.expired'))
    } catch (error) {
      if (isCurrent()) fail(errorText(error, i18n.t('deviceLink.errorStatus')))
    }
  }

  return {
    store,
    open: () => set({ isOpen: true }),
    type: (typed: string) => set({ code: linkCodeDigits(typed), error: undefined }),

    async connect() {
      const { code, isWaiting } = store.getState()
      if (isWaiting || !isCompleteLinkCode(code)) return
      set({ isWaiting: true, error: undefined })
      try {
        if (!links) throw new Error('backend_not_configured')
        set({ claim: await links.claimDeviceLink(code) })
      } catch (error) {
        fail(errorText(error, i18n.t('deviceLink.errorClaim')))
      }
    },

    /** Waits for the other computer's answer, and signs in with it. Gives the function that stops waiting. */
    follow: (claim: DeviceLinkClaim) => chained(LOOK_EVERY_MS, () => look(claim)),
  }
}
