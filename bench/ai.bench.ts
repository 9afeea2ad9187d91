// What a room with agents costs beside a group of people, and how soon an answer is there.
import type { Bench } from './bench.ts'
import { answerTime } from './ai/answering.ts'
import { idleInRoom } from './ai/idling.ts'
import { openRooms } from './ai/opening.ts'

/**
 * Handed to the scripted model as its delay and subtracted again below, so that the application's
 * own share remains.
 */
const MODEL_MS = 2000

const benches: Bench[] = [
  {
    name: 'AI rooms, an answer',
    limit: 'from Enter to the answer on the screen: at most 400 ms more than the model thinks',
    // A median of 2,300 ms leaves 300, a ratio of 0.75 to the reference.
    run: async () => ({
      measured: (await answerTime(MODEL_MS)) - MODEL_MS,
      reference: 400,
      unit: 'ms more',
      atMost: 1,
    }),
  },
  {
    name: 'AI rooms, idle',
    limit: 'processor of page and service: at most 1 % of a core more than with a group of people open',
    // The difference comes in cores: 0.004 of a core becomes 0.4 %.
    run: async () => ({ measured: 100 * (await idleInRoom()), reference: 1, unit: '% more', atMost: 1 }),
  },
  {
    name: 'AI rooms, opening one with a past',
    limit:
      'from the click to the card of its open task: after 1,000 others at most 1.3 × as long as after 10',
    // Results come back in the order of the counts, so the long past is the measured one and the
    // short past its reference.
    async run() {
      const [measured, reference] = await openRooms([1000, 10])
      return { measured, reference, unit: 'ms', atMost: 1.3 }
    },
  },
]

export default benches
