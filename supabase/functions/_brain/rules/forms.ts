// What stands as JSON in the service's tables, and is read by page and functions alike.

export const AGENT_CATEGORY_OPTIONS = [
  'marketing',
  'sales',
  'content',
  'product',
  'development',
  'analytics',
  'research',
  'operations',
  'support',
  'finance',
  'legal',
  'hr',
  'ecommerce',
  'leadership',
] as const
export const ROOM_CATEGORIES = [...AGENT_CATEGORY_OPTIONS, 'other'] as const
export type RoomCategory = (typeof ROOM_CATEGORIES)[number]

/** How freely the agents of a room act. */
export type Autonomy = 'advice' | 'approval' | 'autonomous'

export type PermissionKey = 'read' | 'draft' | 'write' | 'external_action'
export type PermissionMode = 'auto' | 'approval' | 'read_only' | 'blocked'
/** An agent's ceiling. Screens add keys of their own, which stay as they are. */
export type AgentPermissions = Partial<Record<PermissionKey, PermissionMode>> & {
  [key: string]: PermissionMode | undefined
}

/** How the model is chosen that works for an agent, or for the Brain of a room. */
export type ModelStrategy =
  | { mode: 'auto' }
  | { mode: 'dynamic' }
  | { mode: 'fixed'; modelId: string }
  | { mode: 'custom'; providerConnectionId: string; modelId: string }
  | { mode: 'routing'; routes: { taskType: string; modelId: string }[] }

export type RoomWorkflowStep = {
  key: string
  position: number
  title: string
  objective: string
  /** Empty in the last step, with which the Brain checks the result. */
  agentId: string
  dependsOn: string[]
  requiredCapabilities: string[]
  connectionTypes: string[]
  toolKeys: string[]
  risk: 'low' | 'medium' | 'high'
  approval: 'automatic' | 'confirm' | 'inherit' | 'forbidden'
  waitingFor: 'none' | 'user_input' | 'event' | 'approval' | 'connection'
}

export type RoomWorkflowPlan = {
  title: string
  goal: string
  description: string
  trigger: { type: 'manual' | 'schedule' | 'event'; schedule?: string; event?: string }
  policy: {
    autoInstallMissingAgents: true
    chiefVerification: true
    maxRevisions: 1
    riskyActionsRequireApproval: true
  }
  steps: RoomWorkflowStep[]
}

/** What the planner proposes for a task that somebody has described. */
export type RoomSetupPlan = {
  category: RoomCategory
  agentIds: string[]
  connectionTypes: string[]
  workflow: RoomWorkflowPlan
  source: 'semantic'
}

/** Monday is 1; the time is told as "18:30". */
export type WeeklySlot = { day: number; time: string }
/** Dates read "2027-01-31"; an empty one is no limit. Slots, when there are any, take the place of daily times. */
export type RoomScheduleOptions = { weeklySlots?: WeeklySlot[]; startsOn?: string; endsOn?: string }

export type RoomWorkflowTrigger = RoomScheduleOptions & {
  type: 'manual' | 'schedule' | 'event'
  enabled: boolean
  event?: string
  timezone?: string
  times?: string[]
}
