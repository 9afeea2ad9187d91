/*
 * Keeps the chosen model strategy in two places: the database, when there is one, and the person's
 * workspace. Saving writes to the database first, compares what was stored with what was wanted,
 * and only then changes the workspace, so a failed save leaves the workspace alone. Reading goes
 * the same way round, from the database to the workspace, and ends in 'auto'.
 */
import { isMissingFunction, isMissingTable } from '../../../service/errors.ts'
import { answer } from '../../../service/requests.ts'
import { OFFICIAL_AGENT_TEMPLATES } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { ModelStrategy } from '../records/index.ts'
import { areSameStrategies, readModelStrategy } from '../rows/index.ts'

/**
 * Rooms share the `agentStrategies` map with agents; the prefix, as in 'room-brain:42', keeps a
 * room's entry apart from an agent's with the same id.
 */
const brainKey = (roomId: string) => `room-brain:${roomId}`

/** Which model works for an agent, and for the Brain of a room. */
export function createStrategies({ backend, asker, timestamp }: AiDataFoundation) {
  // `stored` is what the database gave back after the write, so a write that was changed on the
  // way there is noticed.
  function verify(stored: unknown, wanted: ModelStrategy) {
    if (!areSameStrategies(readModelStrategy(stored), wanted))
      throw new Error('Model preference was not verified after saving')
  }

  async function storeForAgent(ownerId: string, templateId: string, strategy: ModelStrategy) {
    if (!backend) return
    const templates = await answer<unknown[]>(
      backend.from('ai_agent_templates').select('id').eq('id', templateId),
    )
    // Without a template row there is nothing to attach a preference to. A known draft returns
    // quietly and the caller goes on to the workspace; any other id throws, and the workspace
    // stays unchanged.
    if (!templates.length) {
      // a draft works nowhere yet: this computer remembers it
      if ((await asker().read()).drafts[templateId]) return
      throw new Error('agent_model_not_adjustable')
    }
    // The conflict key makes this one row for a person and an agent: a second save replaces the
    // first. `select` returns the written row for `verify`.
    const [stored] = await answer<{ strategy: unknown }[]>(
      backend
        .from('ai_agent_model_preferences')
        .upsert(
          { owner_id: ownerId, template_id: templateId, strategy, updated_at: timestamp() },
          { onConflict: 'owner_id,template_id' },
        )
        .select('strategy'),
    )
    verify(stored?.strategy, strategy)
  }

  async function storeForBrain(roomId: string, strategy: ModelStrategy) {
    if (!backend) return
    const named = { target_conversation_id: roomId, target_model_strategy: strategy }
    // The database function is tried first. Only when it does not exist is the table written
    // directly; other errors pass through. Both ways end in the stored strategy, so one check
    // serves both.
    const stored = await answer(backend.rpc('save_ai_room_brain_model_strategy', named)).catch(
      async (error: unknown) => {
        if (!isMissingFunction(error)) throw error
        const row = { conversation_id: roomId, model_strategy: strategy, updated_at: timestamp() }
        const [brain] = await answer<{ model_strategy: unknown }[]>(
          backend
            .from('ai_room_brains')
            .upsert(row, { onConflict: 'conversation_id' })
            .select('model_strategy'),
        )
        return brain?.model_strategy
      },
    )
    verify(stored, strategy)
  }

  return {
    // The person's preference comes before the template's own strategy. Each is used only if it
    // can be read, so a missing row or an unreadable value moves on to the next source.
    async getAgentModelStrategy(templateId: string): Promise<ModelStrategy> {
      const { agentStrategies, drafts } = await asker().read()
      if (backend) {
        const [preference] = await answer<{ strategy: unknown }[]>(
          backend.from('ai_agent_model_preferences').select('strategy').eq('template_id', templateId),
        )
        const chosen = readModelStrategy(preference?.strategy)
        if (chosen) return chosen
        const [template] = await answer<{ model_strategy: unknown }[]>(
          backend.from('ai_agent_templates').select('model_strategy').eq('id', templateId),
        )
        const usual = readModelStrategy(template?.model_strategy)
        if (usual) return usual
      }
      // The order goes on here: the workspace's choice, the draft, the built-in template, then
      // 'auto'. An agent with no choice saved and a draft set to some model gets the draft's.
      return (
        agentStrategies[templateId] ??
        drafts[templateId]?.modelStrategy ??
        OFFICIAL_AGENT_TEMPLATES.find(({ id }) => id === templateId)?.modelStrategy ?? { mode: 'auto' }
      )
    },

    async saveAgentModelStrategy(templateId: string, strategy: ModelStrategy): Promise<void> {
      const me = asker()
      // `requireId` is called only with a backend, so a choice can be saved locally without that
      // demand.
      if (backend) await storeForAgent(me.requireId(), templateId, strategy)
      await me.change(({ agentStrategies }) => void (agentStrategies[templateId] = strategy))
    },

    async getRoomBrainModelStrategy(roomId: string): Promise<ModelStrategy> {
      const { agentStrategies } = await asker().read()
      if (backend) {
        const rows = await answer<{ model_strategy: unknown }[]>(
          backend.from('ai_room_brains').select('model_strategy').eq('conversation_id', roomId),
        ).catch((error: unknown) => {
          // A missing table counts as "nothing chosen" and leads to the workspace's value; any
          // other failure reaches the caller.
          if (isMissingTable(error)) return []
          throw error
        })
        const chosen = readModelStrategy(rows[0]?.model_strategy)
        if (chosen) return chosen
      }
      return agentStrategies[brainKey(roomId)] ?? { mode: 'auto' }
    },

    async saveRoomBrainModelStrategy(roomId: string, strategy: ModelStrategy): Promise<void> {
      const me = asker()
      // Without a backend this does nothing, and the workspace below is the one place that holds
      // the choice.
      await storeForBrain(roomId, strategy)
      await me.change(({ agentStrategies }) => void (agentStrategies[brainKey(roomId)] = strategy))
    },
  }
}
