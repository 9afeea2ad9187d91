import type {
  RoomWorkflowStep,
  RoomWorkflowTrigger,
} from '../../../../supabase/functions/_brain/rules/forms.ts'
import type { BrainTaskStatus } from '../../../../supabase/functions/_brain/rules/wire.ts'

/** What a room's Brain works from, as its screens show it. */
export type RoomBrainOverview = {
  /** Whether the service holds a plan that is in force. */
  available: boolean
  brain?: RoomBrain
  workflow?: RoomWorkflow
  memories: RoomMemory[]
  events: RoomBrainEvent[]
}

export type RoomBrain = {
  conversationId: string
  displayName: string
  iconKey: string
  objective: string
  autonomy: string
  status: string
  memoryVersion: number
  workflowVersion: number
  updatedAt: string
}

export type RoomWorkflow = {
  id: string
  version: number
  title: string
  goal: string
  description: string
  status: string
  compiledFrom: string
  createdAt: string
  trigger: RoomWorkflowTrigger & { schedule?: string; authorizedToolKeys?: string[] }
  steps: (Omit<RoomWorkflowStep, 'agentId' | 'requiredCapabilities'> & {
    id: string
    agentTemplateId?: string
  })[]
}

export type RoomMemoryStatus = 'active' | 'disabled' | 'forgotten' | 'superseded'

export type RoomMemory = {
  id: string
  /** These two are absent in the summary that everybody shares, which nobody edits. */
  conversationId?: string
  version?: number
  editable: boolean
  agentTemplateId?: string
  scopeType: string
  status: RoomMemoryStatus
  sourceType: string
  safeMemory: Record<string, unknown>
  updatedAt: string
}

export type RoomMemoryCommand = {
  conversationId: string
  memoryId: string
  expectedVersion: number
  status: RoomMemoryStatus
  commandId: string
}
export type RoomMemoryReceipt = Omit<RoomMemoryCommand, 'expectedVersion'> & {
  version: number
  updatedAt: string
}

export type BrainEventType =
  | 'intent_resolved'
  | 'capabilities_resolved'
  | 'plan_ready'
  | 'consultant_assigned'
  | 'tool_verified'
  | 'waiting_input'
  | 'waiting_approval'
  | 'verifier_passed'
  | 'verifier_blocked'
  | 'runtime_cancelled'
  | 'capability_agent_installed'
export type RoomBrainEvent = { id: string; type: BrainEventType; summary: string; createdAt: string }

/** A row as the service has it. */
export type RoomWorkflowRun = {
  id: string
  workflow_id: string
  status: string
  safe_result: Record<string, unknown>
  current_step_key: string | null
  started_at: string | null
  finished_at: string | null
  created_at: string
  updated_at: string
}

/** How many tasks of each room are in which state, for one person. */
export type RoomActivitySnapshot = {
  actorId: string
  available: boolean
  rooms: Record<string, Partial<Record<BrainTaskStatus, number>>>
}
