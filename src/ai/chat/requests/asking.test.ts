/*
 * Runs the requests of a room against a stubbed messenger and Brain, on fake time. The shared
 * helper sends one message through begin() and sent(), so work is already under way when it
 * returns. Tests then move the clock past the pauses between tries and look at the shared store,
 * at the calls that were made, or at how a promise ended. What they cover is retrying, waiting,
 * stopping and cancelling early.
 */
import { createStore } from 'zustand/vanilla'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AiRunRequest } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { i18n } from '../../../i18n/index.ts'
import type { Message } from '../../../messaging/index.ts'
import { AgentsOutOfReachError } from '../../brain/call.ts'
import { AiRunCancelledError } from '../../brain/cancelled.ts'
import { AiRoomRuns } from '../../brain/runs.ts'
import type { RoomPlace } from '../place.ts'
import { createRoomRequests } from './requests.ts'

// Tries are 5,000 ms apart and a thinking row stands for at least 1,800 ms, so real time would
// make these tests slow.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Run = AiRunRequest & { signal: AbortSignal }

/** A room in which Anna has just sent a message. */
function openRoom(runAiAgents: (run: Run) => Promise<unknown>) {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  // The message starts as failed, which holds back a second try until send() marks it as sent.
  const store = createStore(() => ({
    messages: { room: [{ id: 'question', status: 'failed' } as Message] },
  }))
  const cancelRequest = vi.fn(async () => ({}))
  const unheard = { keep: vi.fn(), forget: vi.fn() }
  const showAlert = vi.fn()
  const needs = {
    place: { roomId: 'room', userId: 'anna', locale: () => 'en', scope, current: () => true } as RoomPlace,
    board: { apply: vi.fn(), store: createStore(() => ({ questions: [] })) },
    brain: { runAiAgents, tasks: { cancelRequest } },
    messenger: {
      store,
      // This id becomes the activity message of the run; the test that stops a request names the
      // run by it.
      sendAgentText: async () => 'thinking',
      deleteMessages: async () => {},
      loadAllConversationMessages: async () => [],
      restoreConversationImages: async () => ({ images: [], release() {} }),
    },
    // Without a conversation there are no members who could be mentioned, so the text counts as
    // meant for the agents.
    conversation: () => undefined,
    userName: () => 'Anna',
    listAgents: async () => [],
    providerConnectionId: async () => undefined,
    pendingAction: () => 'none',
    unheard,
    showAlert,
    t: i18n.t,
  } as unknown as Parameters<typeof createRoomRequests>[0]
  const requests = createRoomRequests(needs)
  // With no file, begin() starts the run at once; sent() then ties it to the message, from which
  // the key "message-question" is made.
  requests.begin({ text: 'Who?', files: [], replyTo: null })?.sent('question')
  const send = () => store.setState({ messages: { room: [{ id: 'question', status: 'sent' } as Message] } })
  // Opening again passes the same scope and room id, and the state of requests is looked up by
  // these two, so both openings share one store.
  return { requests, cancelRequest, unheard, showAlert, send, openAgain: () => createRoomRequests(needs) }
}

test('what could not reach the agents goes to them once the message has gone, as the same request', async () => {
  const asked: unknown[] = []
  const { unheard, showAlert, send } = openRoom(async ({ requestKey }) => {
    asked.push(requestKey)
    if (asked.length === 1) throw new AgentsOutOfReachError('offline')
    return { agents: [], finalAnswer: '', runtime: { version: '3', status: 'completed' } }
  })
  await vi.advanceTimersByTimeAsync(60_000)
  // A minute is far longer than the 5,000 ms pause, so it is the unsent message that holds the
  // second try back.
  expect(asked).toHaveLength(1)
  expect(unheard.forget).not.toHaveBeenCalled()
  send()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked).toEqual(['message-question', 'message-question'])
  expect(unheard.forget).toHaveBeenCalledWith('question')
  expect(showAlert).not.toHaveBeenCalled()
})

test('a request that waits for a way to the agents is still seen, and can be stopped, when its room is opened again', async () => {
  const { openAgain } = openRoom(() => Promise.reject(new AgentsOutOfReachError('offline')))
  await vi.advanceTimersByTimeAsync(10_000)
  const requests = openAgain()
  expect(requests.store.getState()).toMatchObject({ running: true, waiting: { size: 1 } })
  requests.stopWaiting()
  expect(requests.store.getState().waiting.size).toBe(0)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(requests.store.getState()).toMatchObject({ running: false, waiting: { size: 0 } })
})

test('an answer to agents is said until they have heard it, and nobody has to wait for that', async () => {
  const { requests } = openRoom(() => new Promise(() => {}))
  const isWaiting = () => requests.store.getState().waiting.size > 0
  const say = vi.fn(async () => 'heard').mockRejectedValueOnce(new AgentsOutOfReachError('offline'))
  const heard = requests.untilHeard(new AbortController(), say)
  // After 100 ms the first try has failed, but the next is not due before 5,000 ms.
  await vi.advanceTimersByTimeAsync(100)
  expect(isWaiting()).toBe(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([await heard, isWaiting()]).toEqual(['heard', false])

  say.mockRejectedValue(new AgentsOutOfReachError('offline'))
  const given = requests.untilHeard(new AbortController(), say)
  // The expectation is attached before the stop, so the rejection has a handler by the time it
  // comes.
  const end = expect(given).rejects.toThrow(AiRunCancelledError)
  await vi.advanceTimersByTimeAsync(100)
  requests.stopWaiting()
  await end
  expect(isWaiting()).toBe(false)
})

test('a clock that is set back while agents work keeps no request under way', async () => {
  const { requests } = openRoom(async () => {
    // The clock goes back one hour. The rest of the 1,800 ms is reckoned with performance.now();
    // by the wall clock, the run would stay under way for an hour more.
    vi.setSystemTime(Date.now() - 3_600_000)
    return { agents: [], finalAnswer: '', runtime: { version: '3', status: 'completed' } }
  })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(requests.store.getState().running).toBe(false)
})

test('a request that is stopped before it has told of its task is stopped at the service, too', async () => {
  const { requests, cancelRequest } = openRoom(
    ({ signal }) =>
      new Promise((_, reject) => signal.addEventListener('abort', () => reject(new AiRunCancelledError()))),
  )
  await vi.advanceTimersByTimeAsync(100)
  // Cancelling is tried at once, then after 3,000 ms, then after another 12,000 ms, until a reply
  // comes. The first try fails here and the second gets one, so there are two calls and no third.
  cancelRequest.mockRejectedValueOnce(new Error('There is no such task yet.'))
  // Not awaited, since it ends only when the timers below have moved on.
  void requests.stop(async () => {}, 'thinking')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(cancelRequest).toHaveBeenCalledTimes(2)
  expect(cancelRequest).toHaveBeenLastCalledWith(expect.objectContaining({ requestKey: 'message-question' }))
})
