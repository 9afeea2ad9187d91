// Hands conversation keys to devices that lack them, as soon as somebody needs one.
import { inBackground } from '../../../lib/work/matter.ts'
import { createRun } from '../../../lib/work/runs.ts'
import type { AppState } from '../../../service/surroundings.ts'
import type { ConversationKeys } from '../../keys/index.ts'

/** Several devices and requests are often announced together. */
const AFTER_CHANGE_MS = 250
/** The first moments after a return belong to the chats. */
const AFTER_RETURN_MS = 1800

export function watchKeyRepair({
  keys,
  userId,
  appState,
}: {
  keys: ConversationKeys
  userId: string
  appState: AppState
}) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const run = createRun(async () => {
    if (appState.isActive()) await keys.repairAvailableConversationKeyCopies(userId)
  })

  function repairAfter(ms: number) {
    clearTimeout(timer)
    timer = setTimeout(() => inBackground(run.fresh()), ms)
  }

  inBackground(run.fresh())

  return {
    keysMissing: () => repairAfter(AFTER_CHANGE_MS),
    /** Without a line nobody heard what others asked for. */
    recovered: () => repairAfter(AFTER_RETURN_MS),
    stop: () => clearTimeout(timer),
  }
}
