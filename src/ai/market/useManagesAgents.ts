import { useMessengerState } from '../../messaging/index.ts'

type Place = {
  roomId: string | undefined
  projectId: string | undefined
  /** Projects in which this person may install agents. */
  manageable: readonly string[]
}

/** In this room or project; without either, anywhere. */
export function useManagesAgents({ roomId, projectId, manageable }: Place): boolean {
  const inRoom = useMessengerState(({ conversations }) =>
    conversations.some(
      ({ id, aiRoom, canManageAiAgents }) => canManageAiAgents && (roomId ? id === roomId : !!aiRoom),
    ),
  )
  if (roomId) return inRoom
  return projectId ? manageable.includes(projectId) : inRoom || manageable.length > 0
}
