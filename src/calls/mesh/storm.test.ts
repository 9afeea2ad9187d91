/*
 * Puts two to five simulated people through thirty rounds of reloads, lost networks and unreliable
 * signals, then lets everything calm down. The ledger holds who is in the call, the wires hold who
 * is connected, and the pages run against both. Afterwards the two must agree: those who joined
 * are connected to one another, and nobody else still has a call open. Random choices come from a
 * seed, so a failing storm can be asked for again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createRandom } from '../../messaging/testing/index.ts'
import { createWires } from '../testing/connections.ts'
import { createLedger } from '../testing/ledger.ts'
import { openPage } from '../testing/page.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * A stream without tracks: enough for `capture`, with no real microphone.
 */
const silence = { getTracks: () => [], getAudioTracks: () => [], getVideoTracks: () => [] }
/** One reading of all signals comes every ten seconds, and a connection may first have to find out that it failed. */
const LONGEST_MS = 25_000

async function storm(seed: number) {
  const random = createRandom(seed)
  let isCalm = false
  const count = 2 + Math.floor(random() * 4)
  // Three or more people need a group; two get one in about three storms of ten.
  const isGroup = count > 2 || random() < 0.3
  const people = ['e', 'b', 'd', 'a', 'c'].slice(0, count)
  const offline = new Set<string>()
  const wires = createWires((one, other) => !offline.has(one) && !offline.has(other))
  const ledger = createLedger(people, isGroup, {
    // During the storm nine delays in ten stay below 200 ms and the rest reach up to 2000. Calm
    // makes each one 20.
    delay: () => (isCalm ? 20 : random() * (random() < 0.1 ? 2000 : 200)),
    loses: () => !isCalm && random() < 0.05,
    times: () => (isCalm ? 1 : Math.floor(random() * 3)),
  })
  const pages = new Map<string, ReturnType<typeof openPage>>()
  const load = (one: string) => {
    const page = openPage({
      userId: one,
      ledger,
      isOnline: () => !offline.has(one),
      capture: async () => silence as unknown as MediaStream,
      connect: () => wires.connect(one),
    })
    pages.set(one, page)
    page.join(random() * 3000)
  }
  people.forEach(load)

  for (let second = 0; second < 30; second += 1) {
    await vi.advanceTimersByTimeAsync(500 + random() * 1000)
    const one = people[Math.floor(random() * count)]
    const luck = random()
    // A reload closes the page, tears its wires and opens a new page for the same person, who
    // joins again within three seconds.
    if (luck < 0.15 && !pages.get(one)!.isOver()) {
      pages.get(one)!.close()
      wires.tear(one)
      load(one)
    } else if (luck < 0.2) {
      offline.add(one)
      // Somebody stays offline for up to 15 seconds, unless the calm comes first and brings
      // everyone back.
      setTimeout(() => offline.delete(one), random() * 15_000)
    }
  }
  isCalm = true
  offline.clear()

  // Lists what is still wrong, empty when all is well. Each pair is asked from both sides. Once
  // the call is over nobody counts as joined, so every page that hasn't ended is listed.
  function apart() {
    const joined = ledger.isOver() ? [] : ledger.joined()
    return people.flatMap((one) => {
      if (!joined.includes(one)) return pages.get(one)!.isOver() ? [] : [`${one} is still in a call`]
      const unheard = joined.filter((other) => other !== one && !wires.areConnected(one, other))
      return unheard.map((other) => `${one} doesn't hear ${other}`)
    })
  }
  const since = Date.now()
  // Looks every quarter of a second of fake time and stops as soon as nothing is apart; the limit
  // only matters to a storm that doesn't settle.
  while (apart().length && Date.now() - since < LONGEST_MS) await vi.advanceTimersByTimeAsync(250)
  const result = { apart: apart(), isOver: ledger.isOver() }
  wires.end()
  for (const page of pages.values()) page.close()
  return result
}

test(
  'after any storm everybody hears everybody, or the call is over for all',
  { timeout: 120_000 },
  async () => {
    // Seeds run on from the first: 12 storms from 500 use 500 to 511. To repeat one, set
    // `STORM_SEED` to its number and `STORMS` to 1.
    const first = Number(process.env.STORM_SEED) || Date.now() % 1_000_000
    const storms = Number(process.env.STORMS) || 12
    console.info(`storms ${first} to ${first + storms - 1}`)
    let over = 0
    for (let seed = first; seed < first + storms; seed += 1) {
      const { apart, isOver } = await storm(seed)
      expect(apart, `STORM_SEED=${seed}`).toEqual([])
      if (isOver) over += 1
    }
    // A call that is over counts as settled, so without this limit the test would pass even if
    // every storm ended its call. Of 12 storms, 4 may.
    expect(over, 'calls that a storm may end').toBeLessThanOrEqual(storms / 3)
  },
)
