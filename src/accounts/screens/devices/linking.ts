import { createStore } from 'zustand/vanilla'

import { i18n, type TextKey } from '../../../i18n/index.ts'
import { chained } from '../../../lib/work/chained.ts'
import { errorText } from '../../../ui/errorText.ts'
import { hapticConfirm } from '../../../ui/controls/haptics.ts'
import type { DeviceLinkOffer, KeyTransfer, LinkedDevice } from '../../devices/index.ts'
import type { Accounts } from '../../verbs.ts'

const LOOK_EVERY_MS = 1_400
const LIST_EVERY_MS = 5_000

type LinkingState = {
  /** As it was when the service was last asked. */
  offer?: DeviceLinkOffer | undefined
  isApproving: boolean
  /** Set once the new computer may come in. */
  transfer?: KeyTransfer
  /** The profile's other computers. */
  computers: readonly LinkedDevice[]
  /** The computer that is being signed out. */
  leavingId?: string | undefined
  error?: string | undefined
}

export type Linking = ReturnType<typeof createLinking>

/** Whether a computer has typed the code and waits to be let in. */
export const isClaimed = (offer: DeviceLinkOffer | undefined) =>
  offer?.state === 'claimed' && !!offer.deviceName

/**
 * Shows a code that lets a further computer in, and the computers that are in already. It stays while another screen
 * covers the one that shows it: a second code would end the first.
 */
export function createLinking({
  accounts: { links, devices, markProfileLinked },
  userId,
}: {
  accounts: Pick<Accounts, 'links' | 'devices' | 'markProfileLinked'>
  userId: string
}) {
  const store = createStore<LinkingState>(() => ({ isApproving: false, computers: [] }))
  const set = store.setState
  let hasBegun = false
  let isLeft = false

  function fail(error: unknown, fallback: TextKey) {
    set({ error: errorText(error, i18n.t(fallback)) })
  }

  async function offerCode() {
    set({ offer: undefined, error: undefined })
    try {
      if (!links) throw new Error('backend_not_configured')
      set({ offer: await links.createDeviceLinkOffer() })
      if (isLeft) takeBack()
    } catch (error) {
      fail(error, 'deviceLink.errorCreate')
    }
  }

  function takeBack() {
    const { offer, isApproving, transfer } = store.getState()
    if (offer && !isApproving && !transfer) void links!.cancelDeviceLinkOffer(offer.requestId).catch(() => {})
  }

  async function look() {
    const { offer, isApproving, transfer } = store.getState()
    if (!offer || offer.state === 'cancelled' || isApproving || transfer) return
    const isCurrent = () => store.getState().offer === offer && !store.getState().isApproving
    try {
      const next = await links!.getOwnedDeviceLink(offer.requestId)
      if (!isCurrent()) return
      set({ offer: next })
      if (next.state === 'cancelled') set({ error: i18n.t('deviceLink.expired') })
    } catch (error) {
      if (isCurrent()) fail(error, 'deviceLink.errorStatus')
    }
  }

  async function list() {
    const all = (await devices?.getLinkedProfileDevices(userId).catch(() => [])) ?? []
    set({ computers: all.filter(({ isCurrent, isDesktop }) => isDesktop && !isCurrent) })
  }

  return {
    store,
    offerCode,

    /** While somebody looks at it. Gives the function that pauses. */
    follow() {
      isLeft = false
      if (!hasBegun) void offerCode()
      hasBegun = true
      const ends = [chained(LOOK_EVERY_MS, look), chained(LIST_EVERY_MS, list)]
      return () => ends.forEach((end) => end())
    },

    /** For good. Whoever is being let in comes in all the same. */
    leave() {
      isLeft = true
      takeBack()
    },

    async approve() {
      const { offer, isApproving } = store.getState()
      if (!offer || !isClaimed(offer) || isApproving) return
      set({ isApproving: true, error: undefined })
      try {
        const transfer = await links!.approveDeviceLinkOffer(userId, offer)
        await markProfileLinked().catch(() => {}) // the next start reads it from the disk
        set({ transfer })
        hapticConfirm()
        void list()
      } catch (error) {
        // It was taken back, so that nobody comes in unnoticed: what helps is a new code.
        set({ offer: { ...offer, state: 'cancelled' } })
        fail(error, 'deviceLink.errorApprove')
      }
      set({ isApproving: false })
    },

    async signOut({ id }: LinkedDevice) {
      if (store.getState().leavingId) return
      set({ leavingId: id, error: undefined })
      try {
        await devices!.remotelySignOutLinkedDevice(userId, id)
        set(({ computers }) => ({ computers: computers.filter((computer) => computer.id !== id) }))
        hapticConfirm()
      } catch (error) {
        fail(error, 'deviceLink.errorSignOutDevice')
      }
      set({ leavingId: undefined })
    },
  }
}
