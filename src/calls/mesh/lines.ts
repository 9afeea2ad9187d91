import type { Matter } from '../../lib/work/matter.ts'
import type { Present } from './present.ts'

export type Lines = ReturnType<typeof createLines>

/** What concerns one member happens one after another, and different members don't wait for each other. */
export function createLines(present: Present) {
  const last = new Map<string, Promise<unknown>>()
  return {
    stand<T>(peer: string, work: (matter: Matter) => Promise<T>): Promise<T> {
      const matter = present.matter()
      const turn = (last.get(peer) ?? Promise.resolve()).then(() => {
        matter.check()
        return work(matter)
      })
      last.set(
        peer,
        turn.catch(() => {}),
      )
      return turn
    },
    /** Nobody waits for what an earlier call left unfinished. */
    dissolve: () => last.clear(),
  }
}
