// The way from a number to a signed-in profile, or to a profile that has this number, whatever is shown of it.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import { chained } from '../../lib/work/chained.ts'
import type { AppState } from '../../service/surroundings.ts'
import { errorText } from '../../ui/errorText.ts'
import type { Accounts } from '../verbs.ts'
import { PhoneAuthRequestError } from './phoneAuth.ts'
import type { PhoneAuthCompletion, PhoneAuthTicket, PhoneRequestState } from './types.ts'

const TICKET_EVERY_MS = 3_500
const CLAIM_EVERY_MS = 2_500

type PhoneSignInState = {
  /** Undefined until the service has said whether it confirms numbers. */
  isEnabled?: boolean
  phone: string
  ticket?: PhoneAuthTicket | undefined
  status: PhoneRequestState
  /** Held while it asks for more than the number. */
  completion?: PhoneAuthCompletion | undefined
  password: string
  /** The other device has said no, or nothing. */
  isDenied: boolean
  isLinked: boolean
  isBusy: boolean
  error?: string | undefined
}

export type PhoneSignIn = ReturnType<typeof createPhoneSignIn>

export const isConfirmed = ({ status }: Pick<PhoneSignInState, 'status'>) =>
  status === 'verified' || status === 'completed'

const isOver = (state: PhoneRequestState) =>
  state === 'expired' || state === 'cancelled' || state === 'consumed'

type Needs = {
  accounts: Pick<Accounts, 'phone' | 'links' | 'signInWithPassword' | 'finishPhoneSignIn' | 'refreshProfile'>
  appState: Pick<AppState, 'observe' | 'isForeground'>
  /** Whose number it shall be. Without one, somebody signs in. */
  linkUser?: string | undefined
}

export function createPhoneSignIn({ accounts, appState, linkUser }: Needs) {
  const { phone, links } = accounts
  const nothingYet = {
    ticket: undefined,
    completion: undefined,
    status: 'waiting',
    password: '',
    isDenied: false,
  } as const
  const store = createStore<PhoneSignInState>(() => ({
    ...nothingYet,
    phone: '',
    isLinked: false,
    isBusy: false,
  }))
  const { getState, setState: set } = store
  /** The ticket that was completed without a press; after a failure people decide. */
  let tried: string | undefined
  let isPrepared = false

  const say = (error: unknown) => set({ error: errorText(error, i18n.t('phoneAuth.errors.unavailable')) })
  const isMine = (ticket: PhoneAuthTicket) => getState().ticket?.id === ticket.id

  async function run(work: () => Promise<unknown>) {
    if (getState().isBusy) return
    set({ isBusy: true, error: undefined })
    await work().catch(say)
    set({ isBusy: false })
  }

  /** A request of an earlier run goes on, if the service still knows of it. */
  async function prepare() {
    try {
      if (!phone) return set({ isEnabled: false })
      const [{ enabled }, ticket] = await Promise.all([phone.getConfig(), phone.loadTicket(linkUser)])
      const { state } = ticket
        ? await phone.getStatus(ticket).catch(expiredOnly)
        : { state: 'expired' as const }
      if (ticket && isOver(state)) await phone.clearTicket(linkUser)
      set({ isEnabled: enabled, ...(ticket && !isOver(state) && { ticket, status: state }) })
      isPrepared = true
    } catch {
      return set({ isEnabled: false }) // asked again with the next look
    }
    await completeOnce()
  }

  async function lookAtTicket() {
    if (!isPrepared) return prepare()
    const { ticket, completion, isLinked, isBusy } = getState()
    if (!ticket || completion || isLinked || isBusy) return
    try {
      const { state } = await phone!.getStatus(ticket).catch(expiredOnly)
      if (!isMine(ticket) || getState().isBusy) return
      if (isOver(state)) return await expire(ticket)
      set({ status: state, ...(tried !== ticket.id && { error: undefined }) })
      await completeOnce()
    } catch (error) {
      if (isMine(ticket)) say(error)
    }
  }

  async function expire(ticket: PhoneAuthTicket) {
    await phone!.clearTicket(linkUser)
    set({ ...nothingYet, phone: ticket.phone, error: i18n.t('phoneAuth.expired') })
  }

  async function completeOnce() {
    const { ticket, completion, isLinked } = getState()
    if (!ticket || completion || isLinked || !isConfirmed(getState()) || tried === ticket.id) return
    tried = ticket.id
    await complete()
  }

  const complete = () =>
    run(async () => {
      const { ticket, completion, password } = getState()
      if (!ticket) return
      if (completion) {
        if (completion.recovery !== 'password' || !completion.handle) return
        await accounts.signInWithPassword(completion.handle, password, completion.userId)
        // Nobody needs to let this computer in any more.
        const { deviceClaim } = completion
        if (deviceClaim) await links!.cancelDeviceLinkOffer(deviceClaim.requestId).catch(() => {})
      } else {
        const result = await phone!.complete(ticket, linkUser)
        if (result.recovery) return set({ completion: result }) // the ticket stays: a restart comes back to here
        if (linkUser) await link(result, linkUser)
        else await enter(result, ticket)
      }
      await phone!.clearTicket(linkUser)
    })

  async function link({ userId, linked }: PhoneAuthCompletion, owner: string) {
    if (userId !== owner || !linked) throw new PhoneAuthRequestError('unavailable')
    await accounts.refreshProfile()
    set({ isLinked: true })
  }

  async function enter(completion: PhoneAuthCompletion, ticket: PhoneAuthTicket) {
    await phone!.useKeys(ticket)
    await accounts.finishPhoneSignIn(completion)
  }

  async function lookAtClaim() {
    const { ticket, completion, isDenied, isBusy } = getState()
    const claim = completion?.deviceClaim
    if (!ticket || !claim || isDenied || isBusy) return
    try {
      const offer = await links!.getClaimedDeviceLink(claim)
      if (!isMine(ticket) || getState().isBusy) return
      if (offer.state === 'cancelled' || offer.state === 'consumed') set({ isDenied: true, error: undefined })
      if (offer.state !== 'approved') return
      // Whoever types the password at this moment has it no longer to send.
      await run(async () => {
        await phone!.useKeys(ticket)
        await links!.finishDeviceLink(claim, offer)
        await phone!.clearTicket(linkUser)
      })
    } catch (error) {
      if (isMine(ticket)) say(error)
    }
  }

  return {
    store,
    typePhone: (text: string) => set({ phone: text, error: undefined }),
    typePassword: (password: string) => set({ password, error: undefined }),

    start: () =>
      run(async () => {
        const ticket = await phone!.start(getState().phone, linkUser)
        set({ ...nothingYet, ticket })
      }),
    complete,
    changeNumber: () =>
      run(async () => {
        const { ticket } = getState()
        if (ticket) await phone!.cancel(ticket, linkUser)
        set(nothingYet)
      }),

    /** Goes on by itself as long as somebody looks. Gives the function that stops it. */
    follow() {
      let stops = [chained(TICKET_EVERY_MS, lookAtTicket), chained(CLAIM_EVERY_MS, lookAtClaim)]
      const unobserve = appState.observe((change) => {
        // Back from the phone, with the text sent: the answer should be there at once.
        if (change !== 'online' && !appState.isForeground()) return
        for (const stop of stops) stop()
        stops = [chained(TICKET_EVERY_MS, lookAtTicket), chained(CLAIM_EVERY_MS, lookAtClaim)]
      })
      return () => {
        unobserve()
        for (const stop of stops) stop()
      }
    },
  }
}

/** That the service knows of no such request any more is an answer, too. */
function expiredOnly(error: unknown): { state: 'expired' } {
  if (error instanceof PhoneAuthRequestError && error.code === 'expired') return { state: 'expired' }
  throw error
}
