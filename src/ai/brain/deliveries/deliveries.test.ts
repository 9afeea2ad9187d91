/*
 * Checks which results a page posts, and that each is posted once and in order. The table runs
 * `brainTextResult` on variations of one finished answer. The queue tests use a small chat whose
 * posted ids are also what its reads report, and whose reads wait until the test lets them go. The
 * last test puts the real delivery together with a faked client and messenger.
 */
import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'
import type { AiRunResult } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { AiRoomRuns } from '../runs.ts'
import { createBrainDeliver } from './deliver.ts'
import { BrainImageDeliveries, BrainTextDeliveries } from './queues.ts'
import { brainTextResult } from './results.ts'

const runtime = { version: '3', taskId: 'task', status: 'completed' }
/**
 * The blanks around the answer are deliberate: the posted text is expected without them.
 */
const finished = {
  runtime,
  agents: [],
  finalAnswer: ' Готово ',
  textDelivery: 'pending',
} as unknown as AiRunResult

// Each row replaces fields of `finished`; null means that the page posts nothing. The two rows
// with a picture differ only in `textDelivery`: without it the text stays unposted, with "pending"
// it goes out.
test.each<[string, object, string | null]>([
  ['an answer', {}, 'Готово'],
  ['one of a failed task', { runtime: { ...runtime, status: 'failed' } }, 'Готово'],
  ['one with sources', { sources: [{ title: 'А', url: 'https://a.b' }] }, 'Готово\n\nА — https://a.b'],
  ['one that the service sees to', { textDelivery: 'legacy' }, null],
  ['one of a task that goes on', { runtime: { ...runtime, status: 'running' } }, null],
  ['a proposal', { terminalAction: {} }, null],
  ['a picture that says nothing of text', { image: {}, textDelivery: undefined }, null],
  ['a picture with text', { image: {} }, 'Готово'],
  ['blanks', { finalAnswer: '  ' }, null],
])('%s to be posted', (_, more, text) =>
  expect(brainTextResult({ ...finished, ...more })?.text ?? null).toBe(text),
)

/** The service's word on what is in the chat, and what was posted. */
function chat() {
  const posted: string[] = []
  // Holds every read until `go`, so that a test can start several deliveries before the first one
  // learns anything.
  const waits = Promise.withResolvers<void>()
  // Reads `isCurrent` only when called, so `leave` takes effect on deliveries that have already
  // begun.
  const ports = {
    scope: { current: () => isCurrent },
    read: async (_room: string, id: string) => {
      await waits.promise
      return { enabled: true, delivered: posted.includes(id), messageId: null }
    },
  }
  let isCurrent = true
  return { posted, ports, go: waits.resolve, leave: () => (isCurrent = false) }
}
const result = (taskId: string) => ({ ...brainTextResult(finished)!, taskId })

test('two wishes for one answer make one message, and a third finds it there', async () => {
  const { posted, ports, go } = chat()
  const deliveries = new BrainTextDeliveries()
  const deliver = () =>
    deliveries.deliver('room', result('a'), {
      ...ports,
      send: async (_, { taskId }) => void posted.push(taskId),
    })
  const both = [deliver(), deliver()]
  go()
  // The third call still comes before any queued work has run, so all three share one delivery.
  expect(await Promise.all([...both, deliver()])).toEqual(['delivered', 'delivered', 'delivered'])
  // This one starts afresh after the first has ended: it reads, finds "a" among the posted and
  // sends nothing.
  await deliver()
  expect(posted).toEqual(['a'])
})

test('nothing is posted once somebody else is signed in', async () => {
  const { posted, ports, go, leave } = chat()
  const send = async (_room: string, { taskId }: { taskId: string }) => void posted.push(taskId)
  const delivery = new BrainTextDeliveries().deliver('room', result('a'), { ...ports, send })
  // The queue starts its work only after the current code has finished, so the account is gone
  // before the first check.
  leave()
  go()
  await expect(delivery).rejects.toThrow('brain_delivery_session_changed')
  expect(posted).toEqual([])
})

test('pictures go one after another, whatever their rooms, and one that fails holds up no other', async () => {
  const { posted, ports, go } = chat()
  const deliveries = new BrainImageDeliveries()
  const deliver = (sourceOperationId: string, room: string) =>
    deliveries.deliver(room, { sourceOperationId } as never, {
      ...ports,
      materialize: async () => ({}) as never,
      async send(_room, _attachment, _agent, id) {
        posted.push(`${id} begins`)
        // Long enough for another picture to begin in between, if the queue allowed it; the order
        // expected below would then break.
        await new Promise((resolve) => setTimeout(resolve, 5))
        // The first one fails in the middle of sending, and the next must begin all the same.
        if (id === 'a') throw new Error('lost')
        posted.push(`${id} ends`)
      },
    })
  go()
  const ends = await Promise.allSettled([deliver('a', 'x'), deliver('b', 'y'), deliver('c', 'x')])
  expect(ends.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled'])
  expect(posted).toEqual(['a begins', 'b begins', 'b ends', 'c begins', 'c ends'])
})

test('an answer has reached the chat also while somebody reads further up', async () => {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  // Kept outside the store's state so that the test can change `hasLater` between its two
  // deliveries.
  const history = { room: { hasLater: true } }
  const state = { data: { enabled: true, delivered: true, messageId: 'answer' } }
  // Stands in for a query of the client: it can be chained with a signal and ends in the same
  // state each time.
  const request = { abortSignal: () => request, throwOnError: async () => state }
  const { deliverBrainText } = createBrainDeliver({
    client: { rpc: () => request },
    messenger: {
      store: createStore(() => ({ actorId: 'anna', messages: { room: [] }, history })),
      // The reload brings nothing, so the message stays invisible in both halves of the test.
      refreshConversationMessages: async () => {},
    },
    runs,
  } as unknown as Parameters<typeof createBrainDeliver>[0])
  const answer = brainTextResult(finished)!
  expect(await deliverBrainText('room', answer)).toBe('delivered')
  // Now the reader is at the end of the chat, where the message ought to be; the service still
  // names its id, so the delivery fails.
  history.room.hasLater = false
  await expect(deliverBrainText('room', answer)).rejects.toThrow('not_visible')
})
