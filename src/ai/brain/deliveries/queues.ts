/*
 * Runs deliveries in lines that belong to the scope of one account. A wish for something already
 * under way gets the promise of that delivery; anything else waits for the end of its line. Texts
 * line up by room, pictures all in one line. Each delivery reads the state first, sends only what
 * isn't there, and checks the scope around every wait.
 */
import type { BrainImageResult } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Attachment, MessageAgent } from '../../../messaging/index.ts'
import type { AiRoomRunScope } from '../runs.ts'
import type { BrainTextResult } from './results.ts'

// Several pages and several tries may want to post one result. The service says whether it is in the chat already, and
// takes only one message for it; here each result has one delivery at a time, and deliveries wait for each other.

type Scope = Pick<AiRoomRunScope, 'current'>
/**
 * `active` finds a delivery by what it delivers, `tails` the last delivery of each line.
 */
type Lines = { active: Map<string, Promise<unknown>>; tails: Map<string, Promise<unknown>> }

const stillThere = (scope: Scope) => {
  if (!scope.current()) throw new Error('brain_delivery_session_changed')
}

function createLines() {
  // new with every change of the account: nothing of one person waits for another's
  const ofScope = new WeakMap<Scope, Lines>()

  return function queue<Result>(
    scope: Scope,
    key: string,
    line: string,
    run: () => Promise<Result>,
  ): Promise<Result> {
    const lines = ofScope.get(scope) ?? { active: new Map(), tails: new Map() }
    ofScope.set(scope, lines)
    const { active, tails } = lines
    const underWay = active.get(key)
    // The caller's own `run` is dropped here; it shares the outcome of the first one, its failure
    // too.
    if (underWay) return underWay as Promise<Result>
    const before = tails.get(line) ?? Promise.resolve()
    // Whoever asked for the earlier delivery hears of its failure; here it only has to be over, or
    // one lost result would fail all behind it.
    const delivery = before.catch(() => {}).then(run)
    active.set(key, delivery)
    tails.set(line, delivery)
    const forget = () => {
      // A later delivery may have become the tail by now, and removing it would let the next one
      // overtake it.
      if (active.get(key) === delivery) active.delete(key)
      if (tails.get(line) === delivery) tails.delete(line)
    }
    // Given as both handlers, so that a failure doesn't also surface as an unhandled rejection of
    // this side promise.
    delivery.then(forget, forget)
    return delivery
  }
}

export type TextDeliveryState = { enabled: boolean; delivered: boolean; messageId: string | null }

export class BrainTextDeliveries {
  /**
   * Texts and pictures have separate lines and don't wait for each other.
   */
  private readonly queue = createLines()

  /** "legacy": the service sees to this answer itself. */
  deliver(
    roomId: string,
    result: BrainTextResult,
    {
      scope,
      read,
      send,
    }: {
      scope: Scope
      read: (roomId: string, taskId: string) => Promise<TextDeliveryState>
      send: (roomId: string, result: BrainTextResult) => Promise<void>
    },
  ): Promise<'delivered' | 'legacy'> {
    // The key is a JSON list, so two different pairs of ids can't run together into one string.
    return this.queue(scope, JSON.stringify([roomId, result.taskId]), roomId, async () => {
      stillThere(scope)
      const { enabled, delivered } = await read(roomId, result.taskId)
      stillThere(scope)
      // Comes before `delivered`: where the service posts the answer itself, this page sends
      // nothing, whatever the rest of the state says.
      if (!enabled) return 'legacy'
      if (!delivered) {
        await send(roomId, result)
        stillThere(scope)
      }
      return 'delivered'
    })
  }
}

export class BrainImageDeliveries {
  private readonly queue = createLines()

  deliver(
    roomId: string,
    image: BrainImageResult,
    {
      scope,
      read,
      materialize,
      send,
    }: {
      scope: Scope
      read: (roomId: string, operationId: string) => Promise<{ delivered: boolean }>
      materialize: (image: BrainImageResult) => Promise<Attachment>
      send: (
        roomId: string,
        attachment: Attachment,
        agent: MessageAgent | undefined,
        operationId: string,
      ) => Promise<void>
    },
  ): Promise<void> {
    const operationId = image.sourceOperationId
    // Without an id the service couldn't be asked whether the picture is there already.
    if (!operationId) return Promise.reject(new Error('brain_delivery_identity_required'))
    // The line has the same name for every room, so only one picture at a time is prepared and
    // sent.
    return this.queue(scope, JSON.stringify([roomId, operationId]), '', async () => {
      stillThere(scope)
      const { delivered } = await read(roomId, operationId)
      stillThere(scope)
      if (delivered) return
      // Prepared only after the read, so a picture that is already in the chat costs no decoding.
      const attachment = await materialize(image)
      stillThere(scope)
      await send(roomId, attachment, image.agent, operationId)
      stillThere(scope)
    })
  }
}
