/*
 * Shows in a room what is being worked on and has no card of its own here: tasks of other members,
 * a message still without a reply, and requests waiting for the network. The stores of the room
 * say what is under way, and the messenger's messages say which one waits. The message's row gives
 * way as soon as something else tells of the same work. A hook picks that message and lets it
 * lapse by the clock.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { type Message, useMessengerState } from '../../../messaging/index.ts'
import { isWorking } from '../../../../supabase/functions/_brain/rules/statuses.ts'
import { brainAgent } from '../../brain/brainAgent.ts'
import { brainStatusText } from '../../brain/statusText.ts'
import { AiThinkingRow, brainActivityText } from '../cards/index.ts'
import type { OpenAiRoom } from './openAiRoom.ts'
import css from './RoomCards.module.css'
import { LONGEST_MS, thinkingMessage } from './thinking.ts'

/**
 * Shared, because a fresh empty list in the selector would be a new reference each time and look
 * like a change.
 */
const NO_MESSAGES: readonly Message[] = []

/** Who else is at work: others' tasks, and a request that is no task yet. */
export function ThinkingRows({ room }: { room: OpenAiRoom }) {
  const { t } = useTranslation()
  const { place, board, following, requests } = room
  const members = useStore(following.store, (state) => state.members)
  const { running, stopping, waiting } = useStore(requests.store)
  // Gives a plain boolean, so a new snapshot redraws the rows when the answer flips, not at each
  // step of a task.
  const isTaskAtWork = useStore(board.store, ({ snapshots }) =>
    snapshots.some(({ runtime }) => isWorking(runtime.status)),
  )
  const message = useThinking(place.roomId, running)
  // Without a run there is nothing to stop, and the row gets no stop button.
  const run = message && place.scope.activity(place.roomId, message.id)
  const isUnheard = waiting.size > 0
  // A task of one's own shows itself, and is often heard of before the request has its first reply.
  const isTold =
    isUnheard ||
    members.length > 0 ||
    !!run?.durableTaskId ||
    (isTaskAtWork && message?.senderId === place.userId)

  // Asks the board at the moment of stopping, since the task may have moved on since the last
  // drawing. A task unknown to the board is left alone.
  async function cancel(taskId: string) {
    const snapshot = board.latest(taskId)
    if (snapshot) await room.commands.steer(snapshot, 'cancel')
  }

  return (
    <div className={css.rows}>
      {members.map((runtime) => {
        const { title, hint } = brainActivityText({ runtime }, t)
        return <AiThinkingRow key={runtime.taskId} item={{ plaintext: title }} hintOverride={hint} />
      })}
      {message && !isTold && (
        <AiThinkingRow
          item={message}
          stopping={stopping}
          onStop={run && (() => void requests.stop(cancel, message.id))}
        />
      )}
      {isUnheard && (
        <AiThinkingRow
          item={{ plaintext: brainAgent(t).name }}
          hintOverride={brainStatusText(place.locale(), 'network')}
          onStop={requests.stopWaiting}
        />
      )}
    </div>
  )
}

/** It is over by itself when nobody has said so for long. */
export function useThinking(roomId: string, isRunning: boolean) {
  const messages = useMessengerState((state) => state.messages[roomId] ?? NO_MESSAGES)
  // The clock stands still between drawings and moves when the timer below fires.
  const [now, setNow] = useState(Date.now)
  const message = thinkingMessage(messages, { isRunning, now })
  const ends = message && !isRunning ? Date.parse(message.createdAt) + LONGEST_MS : undefined
  useEffect(() => {
    if (ends === undefined) return undefined
    // Fires 50 ms after the end, so that the new time lies past it: an end 2000 ms away gives
    // 2050. One that has already passed gives 50.
    const timer = setTimeout(() => setNow(Date.now()), Math.max(0, ends - Date.now()) + 50)
    return () => clearTimeout(timer)
  }, [ends])
  return message
}
