import type { AgentListing } from '../../data/records/index.ts'

/** What an open room asks of the AI platform's data. */
export type RoomData = {
  listInstalledListingsForTarget: (type: 'room', roomId: string) => Promise<readonly AgentListing[]>
  getRoomCustomProviderConnectionId: (roomId: string) => Promise<string | undefined>
  dismissedBrainTaskCards: (userId: string, roomId: string, taskIds: string[]) => Promise<string[]>
  dismissBrainTaskCard: (userId: string, roomId: string, taskId: string) => Promise<void>
  closeWaitingQuestion: (question: {
    conversationId: string
    taskId: string
    questionId: string
    version: number
    commandId: string
  }) => Promise<void>
}

/** Until the platform's data knows these: agents are then chosen by the service, and a removed card is for this visit. */
export const withRoomData = (platform: object): RoomData => ({
  listInstalledListingsForTarget: async () => [],
  getRoomCustomProviderConnectionId: async () => undefined,
  dismissedBrainTaskCards: async () => [],
  dismissBrainTaskCard: async () => {},
  closeWaitingQuestion: () => Promise.reject(new Error('brain_unavailable')),
  ...platform,
})
