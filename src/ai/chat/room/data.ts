import type { AiPlatformRepository } from '../../data/index.ts'

/** What an open room asks of the AI platform's data. */
export type RoomData = Pick<
  AiPlatformRepository,
  | 'listAgentsInRoom'
  | 'getRoomCustomProviderConnectionId'
  | 'dismissedBrainTaskCards'
  | 'dismissBrainTaskCard'
  | 'unheardMessages'
  | 'keepUnheard'
  | 'forgetUnheard'
  | 'closeWaitingQuestion'
  | 'listRoomWorkflowRunProjections'
  | 'getActiveRoomWorkflowStatus'
  | 'subscribeToRoomBrain'
  | 'proposalsDecidedUntil'
  | 'decideProposals'
  | 'prepareServerCommand'
  | 'executeServerCommand'
  | 'inspectConnectedDatabase'
  | 'prepareDeveloperAction'
  | 'executeDeveloperAction'
  | 'prepareBrowserAction'
  | 'submitBrowserAction'
  | 'resumeBrowserAction'
  | 'cancelBrowserAction'
>
