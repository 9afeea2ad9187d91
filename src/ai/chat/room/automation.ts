// How the room's own schedule stands: read when something changes there, and now and then as its day goes on.
import { createStore } from 'zustand/vanilla'
import { type AutomationMessage, automationStatus } from '../../brain/automation.ts'
import type { RoomPlace } from '../place.ts'
import type { RoomData } from './data.ts'

const DAY_MS = 24 * 60 * 60_000
const EVERY_MS = 60_000

export function createRoomAutomation({
  place,
  data,
  changed,
}: {
  place: RoomPlace
  data: RoomData
  /** The schedule has come further, or the room's plan is another. */
  changed: () => void
}) {
  const { roomId, scope } = place
  const store = createStore<{ status: AutomationMessage | undefined }>(() => ({ status: undefined }))
  let reading: Promise<void> | undefined

  async function read() {
    const since = new Date(Date.now() - DAY_MS).toISOString()
    const [runs, workflow] = await Promise.all([
      data.listRoomWorkflowRunProjections(roomId, since),
      data.getActiveRoomWorkflowStatus(roomId),
    ])
    if (!scope.current()) return
    const status = automationStatus({ roomId, locale: place.locale(), runs, workflow })
    if (JSON.stringify(status) !== JSON.stringify(store.getState().status)) store.setState({ status })
  }
  const look = () => {
    reading ??= read()
      .catch(() => {}) // what was shown holds until the next look
      .finally(() => (reading = undefined))
  }

  return {
    store,
    /** While the room is on the screen. */
    show(): () => void {
      look()
      const timer = setInterval(look, EVERY_MS)
      const stopListening = data.subscribeToRoomBrain(roomId, () => {
        look()
        changed()
      })
      return () => {
        clearInterval(timer)
        stopListening()
      }
    },
  }
}
