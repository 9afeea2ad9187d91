/*
 * Builds the one object through which a page reaches its agents: the shared runs, the raw agent
 * call and the operations made around that call. It also ties runs to the messenger's store, so a
 * change of account or of the room list stops the requests that no longer belong there.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import type { Messenger } from '../../messaging/index.ts'
import { createBrainActions } from './actions.ts'
import { createAgentCall } from './call.ts'
import { createBrainDeliver } from './deliveries/deliver.ts'
import { createSavedImages } from './deliveries/savedImages.ts'
import { clearMediaProgress } from './media/progress.ts'
import { createRunAiAgents } from './run.ts'
import { activeAiRoomRuns } from './runs.ts'
import { createTaskOperations } from './tasks/operations.ts'

export type Brain = ReturnType<typeof createBrain>

/** All that a page asks of the agents of its rooms. */
export function createBrain({ client, messenger }: { client: SupabaseClient; messenger: Messenger }) {
  const runs = activeAiRoomRuns
  const callAgentRun = createAgentCall(client)

  const follow = () => {
    const { actorId } = messenger.store.getState()
    if (actorId === followed) return
    followed = actorId
    runs.selectActor(actorId ?? '')
    clearMediaProgress()
  }
  // Starts as undefined, which differs even from a null actor, so the first follow() goes through.
  // It has to stand above that call, which reads it.
  let followed: string | null | undefined
  follow()
  messenger.store.subscribe(({ conversations }, before) => {
    follow()
    // Compared by reference, so other changes of the store don't walk through the runs.
    if (conversations !== before.conversations) runs.stopOutside(new Set(conversations.map(({ id }) => id)))
  })

  return {
    runs,
    callAgentRun,
    runAiAgents: createRunAiAgents(callAgentRun),
    tasks: createTaskOperations(callAgentRun),
    ...createBrainActions(client),
    ...createSavedImages(callAgentRun),
    ...createBrainDeliver({ client, messenger, runs }),
  }
}
