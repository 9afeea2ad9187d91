import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../lib/work/matter.ts'
import { createSound } from '../../media/sound.ts'
import type { Messenger } from '../../messaging/index.ts'
import type { CallService } from '../service/index.ts'
import { noCall, type AudioCall, type CallPhase } from '../types.ts'
import { createCurrent } from './current.ts'
import type { Ending } from './ending.ts'
import { startUpkeep } from './upkeep.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** This computer's clock is a minute fast; the service knows better. */
const WRONG_MS = 60_000

function setUp(phase: CallPhase, ageMs: number, answeredAgoMs?: number) {
  const happened: string[] = []
  const note = (what: string) => async () => void happened.push(what)
  // Service times lie a minute behind this computer. Until adjust has set the offset, a call that
  // is 0 ms old would look 60 seconds old.
  const at = (agoMs: number) => new Date(Date.now() - WRONG_MS - agoMs).toISOString()
  let offset = 0
  const current = createCurrent({
    store: createStore(() => noCall),
    userId: 'anna',
    messenger: { store: createStore(() => ({})), getConversation: () => undefined } as unknown as Messenger,
    signedIn: createMatter(() => true),
  })
  const stop = startUpkeep({
    current,
    sound: createSound(),
    service: { heartbeatAudioCall: note('beat') } as unknown as CallService,
    ending: {
      decline: note('declined'),
      leave: note('left'),
      endCallLocally: async (reason?: string) => void happened.push(`over: ${reason ?? ''}`),
    } as unknown as Ending,
    clock: { now: () => Date.now() + offset, adjust: async () => void (offset = -WRONG_MS) },
    touchPresence: note('there'),
    follow: () => () => {},
  })
  const call: AudioCall = {
    id: '1',
    conversationId: 'chat',
    callerId: phase === 'calling' ? 'anna' : 'boris',
    calleeId: phase === 'calling' ? 'boris' : 'anna',
    isGroup: false,
    mediaKind: 'audio',
    status: phase === 'active' ? 'active' : 'ringing',
    createdAt: at(ageMs),
    lastHeartbeatAt: at(ageMs),
    ...(answeredAgoMs !== undefined && { answeredAt: at(answeredAgoMs) }),
  }
  // Upkeep is already observing here, so beginning the call is what starts its timers.
  current.begin(call, phase, { joined: phase !== 'incoming' })
  return { current, stop, happened, pass: (ms: number) => vi.advanceTimersByTimeAsync(ms) }
}

// Ringing lasts 50 seconds from the call's creation: at an age of 48000 ms 2000 are left, and at
// 60000 ms the remainder is negative, so the minimum of 250 applies. Connecting has a fixed 30
// seconds from when it begins, whatever the call's age.
test.each([
  { phase: 'incoming', ageMs: 48_000, ringsMs: 2000, end: ['declined', 'over: '] },
  { phase: 'incoming', ageMs: 60_000, ringsMs: 250, end: ['declined', 'over: '] },
  { phase: 'calling', ageMs: 0, ringsMs: 50_000, end: ['left', 'over: Нет ответа'] },
  { phase: 'connecting', ageMs: 40_000, ringsMs: 30_000, end: ['left', 'over: Связь прервалась'] },
] as const)(
  'a call that is $ageMs ms old and "$phase" is given up after $ringsMs ms, by the clock of the service',
  async ({ phase, ageMs, ringsMs, end }) => {
    const { happened, pass } = setUp(phase, ageMs)
    // One millisecond short of the limit nothing may have happened yet, which pins the moment
    // exactly.
    await pass(ringsMs - 1)
    expect(happened).toEqual([])
    await pass(1)
    expect(happened).toEqual(end)
  },
)

test('while people talk the service hears that they are there, and the time runs from the answer on', async () => {
  const { current, happened, pass, stop } = setUp('incoming', 0)
  // Lets the clock adjustment finish; otherwise the duration below would start a minute too high.
  await pass(0)
  const { call } = current.read()
  const answeredAt = new Date(Date.now() - WRONG_MS - 4000).toISOString()
  current.set({ phase: 'active', call: { ...call!, status: 'active', answeredAt } })
  await pass(0)
  expect([current.read().durationSeconds, happened]).toEqual([4, ['beat', 'there']])
  await pass(60_000)
  expect(current.read().durationSeconds).toBe(64)
  // One beat at the start and one every 15 seconds, at 15, 30, 45 and 60, make five.
  expect(happened.filter((what) => what === 'beat')).toHaveLength(5)
  // The ring would have run out after 50 seconds, so becoming active must have cancelled its
  // timer.
  expect(happened).not.toContain('declined')

  current.set({ phase: 'ended' })
  expect(current.read().durationSeconds).toBe(0)
  // Another minute would bring four more beats if the interval had outlived the talk.
  await pass(60_000)
  expect(happened.filter((what) => what === 'beat')).toHaveLength(5)
  stop()
})
