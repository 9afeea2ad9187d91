/*
 * Types for an AI room: the settings kept for it, and the overview that joins them with its
 * project and its agents.
 */
import type {
  Autonomy,
  RoomCategory,
  RoomWorkflowPlan,
} from '../../../../supabase/functions/_brain/rules/forms.ts'
import type { AgentListing } from './market.ts'
import type { AiProject } from './projects.ts'

export type AiRoomSettings = {
  /** The conversation's. */
  roomId: string
  projectId?: string
  task: string
  category: RoomCategory
  agentTemplateIds: string[]
  connectionTypes: string[]
  autonomy: Autonomy
  workflow?: RoomWorkflowPlan
  videoGeneratorId?: string
  createdAt: string
}

/** At work in a room, and whether its project brought it there. */
export type RoomAgentListing = AgentListing & { isOfProject: boolean }

/**
 * `videoGeneratorId` is required here though optional in the settings, so whoever builds an
 * overview has to settle on one.
 */
export type AiRoomOverview = {
  workspace?: AiRoomSettings
  project?: AiProject
  installed: RoomAgentListing[]
  videoGeneratorId: string
}
