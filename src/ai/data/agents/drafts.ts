/*
 * Checks, saves, publishes, deletes and lists the agents that people make. Drafts live in the
 * workspace of whoever asks, keyed by their id; with a service, a published agent also has a
 * template row, a market listing and an instance there. Publishing and deleting go to the service
 * first and change the workspace only once that has succeeded, so a rejected request leaves the
 * local copy as it was. Listing goes the other way and merges the rows of the service with the
 * drafts that exist only locally.
 */
import { codeOf } from '../../../service/errors.ts'
import { answer } from '../../../service/requests.ts'
import { strategyModelIds } from '../catalogue/index.ts'
import { installationListingId, refreshInstalledListingIds } from '../foundation/installations.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { createModels } from '../models/index.ts'
import type { AgentDraft, AgentDraftValidation, ModelStrategy } from '../records/index.ts'
import { AGENT_TEMPLATE_COLUMNS, agentDraftFromRow, draftAsTemplate, rowOf } from '../rows/index.ts'
import type { createInstances } from './instances.ts'

/**
 * The methods taken from this in createDrafts come from three factories, so renaming one there
 * shows up here as a type error.
 */
type Needs = AiDataFoundation & ReturnType<typeof createModels> & ReturnType<typeof createInstances>

/**
 * Text of nothing but spaces counts as empty, because it is trimmed before the test.
 */
const isFilled = (...texts: string[]) => texts.every((text) => text.trim())

/**
 * Tells whether a strategy names every model it depends on. The modes 'auto' and 'dynamic' name
 * none and pass. Routing needs its length test because every() is true for an empty list, which
 * would let a strategy without routes through.
 */
function namesItsModels(strategy: ModelStrategy): boolean {
  if (strategy.mode === 'fixed') return !!strategy.modelId
  if (strategy.mode === 'custom') return !!strategy.providerConnectionId && !!strategy.modelId
  if (strategy.mode !== 'routing') return true
  return (
    strategy.routes.length > 0 && strategy.routes.every(({ taskType, modelId }) => !!taskType && !!modelId)
  )
}

/**
 * P0001 is what PostgreSQL gives for any exception raised by a function without a code of its own,
 * so the message has to tell "not found" from other refusals.
 */
const isAlreadyGone = (error: unknown) =>
  codeOf(error) === 'P0001' && /not found/i.test((error as Error).message)

/** Agents that people make themselves, from the first draft to the market. */
export function createDrafts(needs: Needs) {
  const { backend, asker, timestamp, listProviderConnections, saveAgentModelStrategy } = needs
  const { getAgentPermissions, upsertUserAgentInstance } = needs

  // Stores the draft without checking it, so unfinished ones can be kept; a draft with the same id
  // is replaced.
  const saveAgentDraft = (draft: AgentDraft): Promise<void> =>
    asker().change(({ drafts }) => void (drafts[draft.id] = draft))

  // Gives the result of each check along with the verdict, so a caller can tell which part is
  // still lacking.
  async function validateAgentDraft(draft: AgentDraft): Promise<AgentDraftValidation> {
    const { name, description, role, instructions, modelStrategy, capabilities, toolTypes, permissions } =
      draft
    const model = namesItsModels(modelStrategy)
    // Both have to match: a connection that still exists but now serves another model doesn't
    // count.
    const isConnected = async ({ providerConnectionId, modelId }: ModelStrategy & { mode: 'custom' }) =>
      (await listProviderConnections()).some(
        (connection) => connection.id === providerConnectionId && connection.modelId === modelId,
      )
    // The connections are read only for a custom strategy that is complete. With mode 'custom' and
    // an empty modelId, model is false and provider becomes false without a request; with 'auto'
    // both are true at once. For tools, at least one capability is needed while toolTypes may be
    // an empty list, and a permission passes with any setting that isn't empty.
    const checks = {
      identity: isFilled(name, description),
      instructions: isFilled(role, instructions),
      model,
      provider: modelStrategy.mode !== 'custom' || (model && (await isConnected(modelStrategy))),
      tools: Array.isArray(capabilities) && capabilities.length > 0 && Array.isArray(toolTypes),
      permissions: (['read', 'draft', 'write', 'external_action'] as const).every((key) => permissions[key]),
    }
    return { valid: Object.values(checks).every(Boolean), checks }
  }

  // Writes template, listing, strategy and instance one after the other, since the later ones
  // refer to the template's id. There is no transaction around them: a rejected step stops the
  // rest and leaves the earlier ones written. Template, listing and instance are upserts, so
  // publishing again updates the same rows instead of adding new ones.
  async function publish(draft: AgentDraft, ownerId: string) {
    if (!backend) return
    // an endpoint of one's own is nobody else's: others get the model that suits the task
    const modelStrategy: ModelStrategy =
      draft.modelStrategy.mode === 'custom' ? { mode: 'auto' } : draft.modelStrategy
    // The template is built from a copy with the public strategy; the draft keeps its own for the
    // steps below.
    const template = draftAsTemplate({ ...draft, modelStrategy })
    const { id, name, category, requiredConnectionTypes } = template
    await answer(
      backend.from('ai_agent_templates').upsert({
        id,
        owner_type: 'community',
        owner_id: ownerId,
        name,
        description: template.description,
        avatar_url: template.avatar,
        category,
        role: template.role,
        purpose: template.purpose,
        response_style: template.responseStyle ?? '',
        instructions: template.instructions,
        restrictions: template.restrictions,
        capabilities: template.capabilities,
        model_strategy: modelStrategy,
        model_profile: 'balanced',
        required_connection_types: requiredConnectionTypes,
        permission_defaults: template.permissions,
        official: false,
        verified: false,
        featured: false,
        template_kind: 'community',
        status: 'published',
      }),
    )
    // A free agent has neither amount nor currency, even if the draft still carries a price:
    // 'free' with 5 stores null and null, while another price type with 5 stores 5 and 'EUR'.
    const isFree = draft.priceType === 'free'
    await answer(
      backend.from('ai_agent_listings').upsert(
        {
          agent_template_id: id,
          creator_id: ownerId,
          title: name,
          category,
          price_type: draft.priceType,
          price_amount: isFree ? null : (draft.priceAmount ?? null),
          currency: isFree ? null : 'EUR',
          supported_model_ids: strategyModelIds(modelStrategy),
          required_connection_types: requiredConnectionTypes,
          status: 'published',
          updated_at: timestamp(),
        },
        { onConflict: 'agent_template_id' },
      ),
    )
    // This takes the draft's own strategy, not the public one, so its maker goes on using a custom
    // endpoint.
    await saveAgentModelStrategy(id, draft.modelStrategy)
    // the agent of one's own rooms changes with it; others keep theirs as they took it over
    const permissions = { ...(await getAgentPermissions(id)), ...draft.permissions }
    // What the draft sets wins over what was known: 'approval' before and 'auto' in the draft
    // gives 'auto'.
    await upsertUserAgentInstance(template, ownerId, permissions)
  }

  /** Gives the listings that went with it. */
  async function withdraw(templateId: string, ownerId: string): Promise<string[]> {
    if (!backend) return []
    // Only an agent that this person owns and that isn't official goes on to the delete. Otherwise
    // no listings are given back, and the caller still clears the workspace.
    const [own] = await answer<unknown[]>(
      backend
        .from('ai_agent_templates')
        .select('id')
        .eq('id', templateId)
        .eq('owner_id', ownerId)
        .eq('official', false),
    )
    if (!own) return []
    // Read before the delete, as the caller needs these ids to find installations and the rows may
    // be gone afterwards.
    const listings = await answer<{ id: string }[]>(
      backend.from('ai_agent_listings').select('id').eq('agent_template_id', templateId),
    )
    await answer(backend.rpc('delete_my_ai_agent', { target_template_id: templateId })).catch(
      (error: unknown) => {
        // An agent that is already gone counts as deleted, so the workspace still gets cleared.
        // Any other error goes up and leaves the workspace alone.
        if (!isAlreadyGone(error)) throw error
      },
    )
    return listings.map(({ id }) => id)
  }

  return {
    validateAgentDraft,
    saveAgentDraft,

    async publishAgentDraft(draft: AgentDraft): Promise<void> {
      const me = asker()
      // The draft is validated again here, whatever a screen has checked before; without a passed
      // test the validation isn't even started.
      if (!draft.testPassed || !(await validateAgentDraft(draft)).valid)
        throw new Error('AGENT_CONFIGURATION_INVALID')
      // A copy, so the caller's draft stays unchanged. With readyToUse set, listAgentDrafts no
      // longer takes it for a draft that exists only locally.
      const published: AgentDraft = {
        ...draft,
        readyToUse: true,
        status: 'published',
        updatedAt: timestamp(),
      }
      if (backend) await publish(published, me.requireId())
      await me.change(({ drafts }) => void (drafts[draft.id] = published))
    },

    async deleteCustomAgent(templateId: string): Promise<void> {
      const me = asker()
      // Without a service the workspace is the only place where the agent can be. With one, it may
      // have been made on another computer and have no local draft.
      if (!backend && !(await me.read()).drafts[templateId]) throw new Error('Custom agent was not found')
      const listings = backend ? await withdraw(templateId, me.requireId()) : []
      // An installation can refer to the agent by its local listing id or by one from the service:
      // 'a1' gives 'user-a1' plus the ids of the withdrawn listings.
      const gone = [`user-${templateId}`, ...listings]
      await me.change((workspace) => {
        const { drafts, agentStrategies, agentPermissions, agentStatuses, installations } = workspace
        for (const map of [drafts, agentStrategies, agentPermissions, agentStatuses]) delete map[templateId]
        // Object.entries makes its list beforehand, so deleting keys inside the loop skips
        // nothing.
        for (const [key, installation] of Object.entries(installations))
          if (gone.includes(installationListingId(key, installation))) delete installations[key]
        // Has to follow the deletions, so that it sees only the installations that remain.
        refreshInstalledListingIds(workspace)
      })
    },

    async listAgentDrafts(): Promise<AgentDraft[]> {
      const me = asker()
      const { drafts } = await me.read()
      // Without a service, or with nobody signed in, there are no rows to ask for and the
      // workspace is the whole answer.
      if (!backend || !me.id) return Object.values(drafts)
      const rows = await answer<unknown[]>(
        backend
          .from('ai_agent_templates')
          .select(AGENT_TEMPLATE_COLUMNS)
          .eq('owner_id', me.id)
          .eq('official', false)
          .neq('status', 'archived')
          .order('updated_at', { ascending: false }),
      )
      // Each row is read together with the local draft of the same id, if there is one. Rows that
      // can't be turned into a draft are left out instead of failing the list.
      const published = rows.flatMap(
        (row) => agentDraftFromRow(row, drafts[String(rowOf(row)?.['id'])]) ?? [],
      )
      // Keeps an agent from appearing twice. With rows A and B and local drafts B, C (not ready)
      // and D (ready), the result is A, B, C.
      const ids = new Set(published.map(({ id }) => id))
      // one that was published and is no longer there was deleted on another computer
      const unpublished = Object.values(drafts).filter(({ id, readyToUse }) => !readyToUse && !ids.has(id))
      return [...published, ...unpublished]
    },

    // Looks in the workspace only, so an agent known just to the service gives undefined here.
    getAgentDraft: async (draftId: string): Promise<AgentDraft | undefined> =>
      (await asker().read()).drafts[draftId],
  }
}
