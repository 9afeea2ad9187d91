import type { AgentPermissions, ModelStrategy } from '../../../../supabase/functions/_brain/rules/forms.ts'
import type { AgentDraft } from './agents.ts'
import type { ListingInstallation } from './market.ts'
import type { AiProject } from './projects.ts'
import type { AiRoomSettings } from './rooms.ts'

/** What one person's computer keeps of all this: one document, with its fields in this order. */
export type LocalAiWorkspace = {
  rooms: Record<string, AiRoomSettings>
  drafts: Record<string, AgentDraft>
  installedListingIds: string[]
  projects: AiProject[]
  /** By agent; a room's Brain goes by `room-brain:<room>`. */
  agentStrategies: Record<string, ModelStrategy>
  agentPermissions: Record<string, AgentPermissions>
  installations: Record<string, ListingInstallation>
  agentStatuses: Record<string, string>
}
