import { createMatter, type Matter } from '../../lib/work/matter.ts'
import type { CallOfMesh } from './types.ts'

export type Present = ReturnType<typeof createPresent>

/** Asked after every wait: is it still the same call, with the same media, and is nobody ending it? */
export function createPresent(call: CallOfMesh) {
  let generation = 0
  return {
    matter(callId = call.current()?.id): Matter {
      const mine = generation
      const isCurrent = () =>
        callId !== undefined && mine === generation && call.current()?.id === callId && !call.ending()
      return createMatter(isCurrent, 'CALL_CANCELLED')
    },
    /** Whatever began before this no longer matters. */
    turnPage: () => void (generation += 1),
  }
}
