// What an agent proposes to do elsewhere. The service says what exactly would happen, a person agrees, and then it
// happens once: whoever has agreed never gets a second go at it, only the answer to the first.
import { createStore } from 'zustand/vanilla'
import type { MessageAgent } from '../../../messaging/index.ts'
import { hapticConfirm } from '../../../ui/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { createOffer, type Offer, type ProposalKind } from './offer.ts'
import { type ProposalRoom, tellResult } from './room.ts'

export type Review<Kind extends ProposalKind, Prepared> = {
  offer: Offer<Kind>
  /** "prepared": it lies before a person, word for word. */
  stage: 'proposal' | 'prepared' | 'executing'
  prepared?: Prepared
}

export type Reviewed<Kind extends ProposalKind, Prepared> = ReturnType<
  typeof createReviewed<Kind, Prepared, unknown>
>

export function createReviewed<Kind extends ProposalKind, Prepared, Result>(
  kind: Kind,
  room: ProposalRoom,
  {
    prepare,
    execute,
    tell,
    failed,
    isKnownThere = false,
  }: {
    prepare: (draft: Offer<Kind>['draft'], taskId: string) => Promise<Prepared>
    execute: (prepared: Prepared) => Promise<Result>
    tell: (result: Result) => { agent: MessageAgent; text: string }
    /** The words for what went wrong. `untold`: it is done, and the room doesn't know. */
    failed: (draft: Offer<Kind>['draft']) => {
      title: string
      prepare: string
      execute: string
      untold: string
      agent?: MessageAgent
    }
    /**
     * The service does each proposal once, and tells again what came of it. Should this computer die meanwhile, the
     * proposal comes back, and with it the way to its result.
     */
    isKnownThere?: boolean
  },
) {
  const offers = createOffer(kind, room)
  const store = createStore<{ review: Review<Kind, Prepared> | null; isBusy: boolean }>(() => ({
    review: null,
    isBusy: false,
  }))
  const { getState, setState } = store
  const { place, messenger, showAlert } = room

  /** Begun once, and nobody knows the end: to be asked about under the same number. */
  const tried = new Set<string>()

  function offered() {
    const { offer } = offers.store.getState()
    const { review } = getState()
    // One that was agreed to is out of the offers; its card stays until the end is known.
    const isBegun = review?.stage === 'executing' || tried.has(review?.offer.taskId ?? '')
    if (offer?.taskId === review?.offer.taskId || (!offer && isBegun)) return
    setState({ review: offer && { offer, stage: 'proposal' } })
  }
  offers.store.subscribe(offered)

  /** Another proposal may have taken its place meanwhile. */
  const move = (offer: Offer<Kind>, next: Omit<Review<Kind, Prepared>, 'offer'> | null) => {
    if (getState().review?.offer === offer) setState({ review: next && { offer, ...next } })
  }
  const alert = (title: string, message: string) => {
    if (place.current()) showAlert(title, message)
  }

  async function report(offer: Offer<Kind>, result: Result) {
    const { agent, text } = tell(result)
    try {
      await tellResult(room, { taskId: offer.taskId, agent, text })
      await offers.decide(offer)
    } catch {
      alert(failed(offer.draft).untold, text)
    }
  }

  return {
    store,
    show: offers.show,

    async prepare() {
      const { review, isBusy } = getState()
      if (review?.stage !== 'proposal' || isBusy) return
      const { offer } = review
      if (review.prepared) return move(offer, { stage: 'prepared', prepared: review.prepared })
      setState({ isBusy: true })
      try {
        move(offer, { stage: 'prepared', prepared: await prepare(offer.draft, offer.taskId) })
      } catch (error) {
        const words = failed(offer.draft)
        alert(words.title, errorText(error, words.prepare))
      } finally {
        setState({ isBusy: false })
      }
    },

    /** Not yet: what was prepared is forgotten, unless it may have happened. */
    back() {
      const { review, isBusy } = getState()
      if (review?.stage !== 'prepared' || isBusy) return
      const { offer, prepared } = review
      move(offer, { stage: 'proposal', ...(tried.has(offer.taskId) && { prepared }) })
    },

    async execute() {
      const { review, isBusy } = getState()
      if (review?.stage !== 'prepared' || !review.prepared || isBusy) return
      const { offer, prepared } = review
      setState({ isBusy: true })
      move(offer, { stage: 'executing', prepared })
      try {
        if (isKnownThere) offers.take(offer)
        else await offers.decide(offer)
        const result = await execute(prepared)
        tried.delete(offer.taskId)
        move(offer, null)
        hapticConfirm()
        await report(offer, result)
      } catch (error) {
        tried.add(offer.taskId)
        move(offer, { stage: 'proposal', prepared })
        const { title, execute: text, agent } = failed(offer.draft)
        if (agent && place.scope.current()) {
          void messenger.sendAgentText(place.roomId, text, agent).catch(() => {})
        }
        alert(title, errorText(error, text))
      } finally {
        setState({ isBusy: false })
        offered()
      }
    },

    close() {
      const { review, isBusy } = getState()
      if (!review || isBusy) return
      tried.delete(review.offer.taskId)
      setState({ review: null })
      void offers.decide(review.offer)
    },
  }
}
