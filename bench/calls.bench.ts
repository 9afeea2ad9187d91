// What a call costs those who talk, and those who have talked.
import type { Bench } from './bench.ts'
import { acceptToSound } from './calls/accepting.ts'
import { groupOfFive } from './calls/group.ts'
import { idleAfterCall } from './calls/idling.ts'
import { openCalls } from './calls/opening.ts'

const benches: Bench[] = [
  {
    name: 'calls, accept to sound',
    limit:
      'until both hear each other: at most 100 ms more than the same windows that hand over their descriptions directly',
    // The other way of calling is already subtracted in the result, so the reference is the
    // allowance itself: 60 ms more gives 0.6.
    run: async () => ({ measured: await acceptToSound(), reference: 100, unit: 'ms more', atMost: 1 }),
  },
  {
    name: 'calls, group of five',
    limit: 'processor of a window: at most 1.3 × a bare page that is connected to the same four',
    // Both figures come from the same run, hence the spread; the bare page is the reference.
    run: async () => ({ ...(await groupOfFive()), unit: 'cores', atMost: 1.3 }),
  },
  {
    name: 'calls, idle afterwards',
    limit: 'processor of a window that had a call: at most 2 % of a core more than one that had none',
    // From cores to per cent of one core: 0.015 becomes 1.5, a ratio of 0.75 to the allowed 2.
    run: async () => ({ measured: 100 * (await idleAfterCall()), reference: 2, unit: '% more', atMost: 1 }),
  },
  {
    name: 'calls, opening the list',
    limit: 'from the click to the newest calls: with 500 chats at most 3 × as long as with 10',
    // The figures are taken by position: the first count is measured, the second is its reference.
    async run() {
      const [measured, reference] = await openCalls([500, 10])
      return { measured, reference, unit: 'ms', atMost: 3 }
    },
  },
]

export default benches
