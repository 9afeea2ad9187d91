import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createRandom } from '../../messaging/testing/index.ts'
import { createCallMedia } from '../media/session.ts'
import { createWires, type Wires } from '../testing/connections.ts'
import { createLedger, type Ledger } from '../testing/ledger.ts'
import { noCall, type AudioCall } from '../types.ts'
import { createCallMesh } from './index.ts'
import type { CallOfMesh } from './types.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const silence = { getTracks: () => [], getAudioTracks: () => [], getVideoTracks: () => [] }
const tones = {
  startIncomingCallRingtone: async () => {},
  startOutgoingCallRingback: async () => {},
  stopCallTones() {},
}

/** One loading of somebody's page: it goes on with the call wherever the person stands in it. */
function openPage(userId: string, ledger: Ledger, wires: Wires, isOnline: () => boolean) {
  let isGone = false
  let current: AudioCall | null = null
  let joined = false
  let ending = false
  let stopFollowing = () => {}
  const store = createStore(() => noCall)
  const service = ledger.serviceFor(userId, () => isOnline() && !isGone)

  const call: CallOfMesh = {
    store,
    userId: () => (isGone ? null : userId),
    current: () => (isGone ? null : current),
    joinedHere: () => joined,
    ending: () => ending,
    applyCallUpdate(row) {
      if (ending) return
      current = row
      if (row.status === 'ended') void call.endCallLocally()
    },
    async endCallLocally(reason) {
      if (ending) return
      ending = true
      store.setState({ phase: 'ended', error: reason ?? null })
      stopFollowing()
      await mesh.closeCallMedia()
    },
    endAnsweredElsewhere: () => void call.endCallLocally('elsewhere'),
  }
  const mesh = createCallMesh({
    call,
    service,
    tones,
    openMedia: createCallMedia(
      {
        available: () => true,
        permit: async () => {},
        capture: async () => silence as unknown as MediaStream,
        connect: () => wires.connect(userId),
        inShell: () => true,
      },
      tones,
    ),
  })

  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  async function insist<T>(work: () => Promise<T>): Promise<T> {
    for (;;) {
      try {
        return await work()
      } catch {
        await pause(500)
      }
    }
  }

  async function join(patienceMs: number) {
    await pause(500)
    current = ledger.call()
    store.setState({ phase: 'connecting' })
    mesh.resetCallMesh()
    joined = ledger.statusOf(userId) === 'joined'
    stopFollowing = mesh.follow(current)
    if (!joined) {
      store.setState({ phase: 'incoming' })
      await pause(patienceMs)
      joined = true
      void mesh.openCallMedia(current).catch(() => {})
      current = await insist(service.answerAudioCall)
    }
    await mesh.openCallMedia(current)
    if (!current.isGroup && current.callerId === userId) await mesh.offerToPeer(current, current.calleeId!)
    const participants = await insist(() => service.getAudioCallParticipants(current!.id))
    await mesh.answerPendingOffers()
    await mesh.applyCallParticipants(current, participants)
  }

  return {
    userId,
    join: (patienceMs: number) => void join(patienceMs).catch(() => {}),
    isOver: () => ending,
    reload() {
      isGone = true
      stopFollowing()
      wires.tear(userId)
    },
  }
}

async function storm(seed: number) {
  const random = createRandom(seed)
  let isCalm = false
  const count = 2 + Math.floor(random() * 4)
  const isGroup = count > 2 || random() < 0.3
  const people = ['e', 'b', 'd', 'a', 'c'].slice(0, count)
  const offline = new Set<string>()
  const wires = createWires((one, other) => !offline.has(one) && !offline.has(other))
  const ledger = createLedger(people, isGroup, {
    delay: () => (isCalm ? 20 : random() * (random() < 0.1 ? 2000 : 200)),
    loses: () => !isCalm && random() < 0.05,
    times: () => (isCalm ? 1 : Math.floor(random() * 3)),
  })
  const pages = new Map<string, ReturnType<typeof openPage>>()
  const load = (one: string) => {
    const page = openPage(one, ledger, wires, () => !offline.has(one))
    pages.set(one, page)
    page.join(random() * 3000)
  }
  people.forEach(load)

  for (let second = 0; second < 30; second += 1) {
    await vi.advanceTimersByTimeAsync(500 + random() * 1000)
    const one = people[Math.floor(random() * count)]
    const luck = random()
    if (luck < 0.15 && !pages.get(one)!.isOver()) {
      pages.get(one)!.reload()
      load(one)
    } else if (luck < 0.2) {
      offline.add(one)
      setTimeout(() => offline.delete(one), random() * 15_000)
    }
  }
  await vi.advanceTimersByTimeAsync(15_000)
  isCalm = true
  await vi.advanceTimersByTimeAsync(60_000)

  const joined = ledger.joined()
  const apart: string[] = []
  for (const one of people) {
    if (ledger.isOver() || !joined.includes(one)) {
      if (!pages.get(one)!.isOver()) apart.push(`${one} is still in a call`)
      continue
    }
    for (const other of joined)
      if (one !== other && !wires.areConnected(one, other)) apart.push(`${one} doesn't hear ${other}`)
  }
  wires.end()
  for (const page of pages.values()) page.reload()
  return { apart, isOver: ledger.isOver() }
}

test(
  'after any storm everybody hears everybody, or the call is over for all',
  { timeout: 120_000 },
  async () => {
    const first = Number(process.env.STORM_SEED) || Date.now() % 1_000_000
    const storms = Number(process.env.STORMS) || 12
    console.info(`storms ${first} to ${first + storms - 1}`)
    let over = 0
    for (let seed = first; seed < first + storms; seed += 1) {
      const { apart, isOver } = await storm(seed)
      expect(apart, `STORM_SEED=${seed}`).toEqual([])
      if (isOver) over += 1
    }
    expect(over, 'calls that a storm may end').toBeLessThanOrEqual(storms / 3)
  },
)
