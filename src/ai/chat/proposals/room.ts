import type { i18n } from '../../../i18n/index.ts'
import type { MessageAgent, Messenger } from '../../../messaging/index.ts'
import type { Brain } from '../../brain/index.ts'
import type { RoomData } from '../room/data.ts'
import type { RoomPlace } from '../place.ts'
import type { TaskBoard } from '../tasks/board.ts'

/** What all need of the open room who carry out what its agents propose. */
export type ProposalRoom = {
  place: RoomPlace
  board: Pick<TaskBoard, 'store'>
  data: RoomData
  brain: Pick<Brain, 'callSocialAction'>
  messenger: Pick<
    Messenger,
    'store' | 'sendAgentText' | 'deleteMessages' | 'postAgentResult' | 'refreshConversationMessages'
  >
  showAlert: (title: string, message?: string) => void
  t: typeof i18n.t
}

/**
 * Says in the room that an agent is at work, for as long as it is. The room is the one where it began, whatever is on
 * the screen meanwhile.
 */
export async function whileAtWork<Result>(
  { place, messenger }: ProposalRoom,
  agent: MessageAgent,
  text: string,
  work: () => Promise<Result>,
): Promise<Result> {
  const row = messenger
    .sendAgentText(place.roomId, text, agent, { activity: 'thinking' })
    .catch(() => undefined)
  try {
    return await work()
  } finally {
    void row.then((id) => {
      if (id && place.scope.current()) return messenger.deleteMessages(place.roomId, [id]).catch(() => {})
    })
  }
}

/** What came of a task's proposal, as the task's answer: it stands in the chat once, whoever tells it. */
export async function tellResult(
  { place, messenger }: Pick<ProposalRoom, 'place' | 'messenger'>,
  { taskId, agent, text }: { taskId: string; agent: MessageAgent; text: string },
) {
  if (!place.scope.current()) return
  await messenger.postAgentResult(place.roomId, text, agent, taskId)
  await messenger.refreshConversationMessages(place.roomId).catch(() => {}) // it comes by itself, too
}
