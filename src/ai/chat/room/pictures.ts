// Pictures that agents have made for an open room go into its chat, also those that nobody was there to post.
import { createStore } from 'zustand/vanilla'
import type { Brain } from '../../brain/index.ts'
import {
  createImageDeliveryRecovery,
  createImageResultDiscovery,
} from '../../brain/deliveries/imageRecovery.ts'
import type { SavedImage } from '../../brain/deliveries/savedImages.ts'
import type { ImageDeliveryStatus } from '../../brain/tasks/cards.ts'
import type { RoomPlace } from '../place.ts'
import type { TaskBoard } from '../tasks/board.ts'

type State = {
  /** By task: how the picture stands that has come least far. */
  tasks: ReadonlyMap<string, ImageDeliveryStatus>
  /** Whether there are more can't be found out. */
  isListUnavailable: boolean
}

const NONE: State = { tasks: new Map(), isListUnavailable: false }
/**
 * The place in this list is the rank, and the highest rank speaks for the task: with one picture
 * delivered (0) and one retrying (3), the task shows 'retrying'.
 */
const ORDER: readonly ImageDeliveryStatus[] = [
  'delivered',
  'checking',
  'delivering',
  'retrying',
  'unavailable',
]

export type Pictures = ReturnType<typeof createPictures>

export function createPictures({
  place,
  board,
  brain,
}: {
  place: RoomPlace
  board: TaskBoard
  brain: Pick<Brain, 'listDurableImageResults' | 'readDurableImageResult' | 'deliverBrainImage'>
}) {
  const store = createStore<State>(() => NONE)
  const { roomId, scope } = place
  // Does nothing until show() puts the real one in. The returned `retry` looks this variable up at
  // each call, so a caller may keep it across visits.
  let retry = (_taskId?: string) => {}

  return {
    store,
    /** Without a task: all that is missing, and another look for what there is. */
    retry: (taskId?: string) => retry(taskId),

    /** While the room is on the screen. */
    show(): () => void {
      // Its signal goes along with the reads of this visit, so that leaving the room can abort
      // them.
      const visit = new AbortController()
      const forget = scope.watch(visit)
      const pictures = new Map<string, { taskId: string; status: ImageDeliveryStatus }>()
      const about = () => ({ conversationId: roomId, locale: place.locale(), signal: visit.signal })

      const recovery = createImageDeliveryRecovery({
        current: scope.current,
        deliver: (image) => brain.deliverBrainImage(roomId, image),
        update(operationId, status) {
          const picture = pictures.get(operationId)
          if (!picture) return
          picture.status = status
          const { taskId } = picture
          // Pictures of other tasks count as 0, the lowest rank, and so can't raise the maximum.
          const ranks = [...pictures.values()].map((one) =>
            one.taskId === taskId ? ORDER.indexOf(one.status) : 0,
          )
          store.setState(({ tasks }) => ({ tasks: new Map(tasks).set(taskId, ORDER[Math.max(...ranks)]) }))
        },
      })
      function observe({ taskId, operationId }: SavedImage) {
        // The entry has to exist before the recovery starts, since `update` ignores operations it
        // doesn't find. A picture seen again keeps its status instead of falling back to
        // 'checking'.
        if (!pictures.has(operationId)) pictures.set(operationId, { taskId, status: 'checking' })
        return recovery.observeResult(operationId, () =>
          brain.readDurableImageResult({ ...about(), taskId, operationId }),
        )
      }
      const discovery = createImageResultDiscovery({
        current: scope.current,
        list: (cursor) => brain.listDurableImageResults({ ...about(), cursor }),
        observe,
        unavailable: (isListUnavailable) => store.setState({ isListUnavailable }),
      })
      // Pictures named by the board and those found by the discovery both go through `observe`,
      // where the operation id makes them one.
      const look = () => {
        for (const { imageResults = [] } of board.store.getState().snapshots)
          for (const picture of imageResults) void observe(picture)
      }

      // With a task, only its pictures are tried again; the list is looked up again in either
      // case.
      retry = (wanted) => {
        for (const [operationId, { taskId }] of pictures)
          if (!wanted || taskId === wanted) recovery.retry(operationId)
        discovery.retry()
      }
      // The subscription below tells of later changes only, so what the board holds now is looked
      // at first.
      look()
      discovery.start()
      const stopListening = board.store.subscribe(look)
      return () => {
        // The sources are stopped before the store is emptied, and the next visit starts with a
        // map of its own.
        stopListening()
        discovery.stop()
        recovery.stop()
        visit.abort()
        forget()
        retry = () => {}
        store.setState(NONE)
      }
    },
  }
}
