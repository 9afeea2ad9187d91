/*
 * Keeps each person's own version of an agent, above all what it is allowed to do. Permissions are
 * looked up in the service first, then in the workspace, then in the template. Saving them writes
 * the instance row before the workspace, and the drafts use the same upsert when they are
 * published.
 */
import { answer } from '../../../service/requests.ts'
import { CORE_AGENT_CATALOG_VERSION } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { AgentPermissions, AgentTemplate } from '../records/index.ts'
import { agentPermissionsFromRow, rowOf } from '../rows/index.ts'
import type { createTemplates } from './templates.ts'

type Needs = AiDataFoundation & ReturnType<typeof createTemplates>

/** Agents as one person has them: with what they let them do. The service holds each agent to it. */
export function createInstances({ backend, asker, timestamp, getAgentTemplate, publishedTemplate }: Needs) {
  async function getAgentPermissions(templateId: string): Promise<AgentPermissions> {
    const me = asker()
    if (backend && me.id) {
      const [own] = await answer<{ permission_ceiling: unknown }[]>(
        backend.from('ai_user_agent_instances').select('permission_ceiling').eq('template_id', templateId),
      )
      // A missing instance or a ceiling that can't be read as a row falls through to the
      // workspace.
      if (rowOf(own?.permission_ceiling)) return agentPermissionsFromRow(own.permission_ceiling)
    }
    const { agentPermissions, drafts } = await me.read()
    // Saved permissions come before those of a draft, then those of the template, and last the
    // defaults for an empty row. The result is a copy, so changing it doesn't touch the workspace
    // or the built-in template.
    const known = agentPermissions[templateId] ?? drafts[templateId]?.permissions
    return {
      ...(known ?? (await getAgentTemplate(templateId))?.permissions ?? agentPermissionsFromRow(null)),
    }
  }

  /** What the agent is follows its template; what it may do stays as its owner has set it. */
  async function upsertUserAgentInstance(
    template: AgentTemplate,
    userId: string,
    permissions?: AgentPermissions,
  ): Promise<string | undefined> {
    // Workflow templates get no instance, so callers have to expect undefined.
    if (!backend || template.templateKind === 'workflow') return undefined
    // Leaving out permissions keeps those the person already has, since they are looked up and
    // written back. Only core agents record a catalogue version.
    const row = {
      profile_id: userId,
      template_id: template.id,
      name: template.name,
      purpose: template.purpose || template.role,
      response_style: template.responseStyle ?? '',
      instructions: template.instructions,
      restrictions: template.restrictions,
      capabilities: template.capabilities,
      model_strategy: template.modelStrategy,
      model_profile: template.modelProfile ?? 'balanced',
      permission_ceiling: permissions ?? (await getAgentPermissions(template.id)),
      source_preset_version: template.templateKind === 'core' ? CORE_AGENT_CATALOG_VERSION : null,
      status: 'active',
      updated_at: timestamp(),
    }
    // There is one instance per person and template: a second call updates the row and gives the
    // same id.
    const [instance] = await answer<{ id: string }[]>(
      backend
        .from('ai_user_agent_instances')
        .upsert(row, { onConflict: 'profile_id,template_id' })
        .select('id'),
    )
    return instance.id
  }

  return {
    getAgentPermissions,
    upsertUserAgentInstance,

    async saveAgentPermissions(templateId: string, permissions: AgentPermissions): Promise<void> {
      const me = asker()
      if (backend) {
        // Asks for the template in the service and not for a local draft, because an instance row
        // is made only for an agent that is published there.
        const template = await publishedTemplate(templateId)
        if (template) await upsertUserAgentInstance(template, me.requireId(), permissions)
        // a draft works nowhere yet: what is kept here goes along when it does
        else if (!(await me.read()).drafts[templateId]) throw new Error('agent_not_found')
      }
      // Reached only when nothing above has thrown. The copy keeps later changes to the caller's
      // object out of the workspace.
      await me.change(({ agentPermissions }) => void (agentPermissions[templateId] = { ...permissions }))
    },
  }
}
