import { z } from 'zod'
import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import type { Room, RoomConnection } from '../room.ts'
import type { AgentProposals } from '../rules/wire.ts'
import type { Task } from '../task/task.ts'

export type ToolUse = {
  task: Task
  room: Room
  /** The service that the call names, one that the room may use. */
  connection?: RoomConnection
  /** The number of this use, which nothing else ever has. */
  operationId: string
  platform: Platform
  signal: AbortSignal
}

export type ToolOutcome = {
  /** What the agent reads. */
  text: string
  sources?: { title: string; url: string }[]
  costEur?: number
}

type Described<Input> = {
  /** What an agent has to know to use it well. */
  description: string
  input: z.ZodType<Input>
  /** Whether there is something to use it on. */
  isUseful?: (room: Room, task: Task) => boolean
  /** Without this setting the service can't do it. */
  setting?: string
  /** What a person reads who has to agree. */
  summary: (input: Input, service?: RoomConnection) => string
}

/** Does its work here, and the agent goes on with the result. */
export type WorkingTool<Input> = Described<Input> & {
  run: (input: Input, use: ToolUse) => Promise<ToolOutcome>
}
/** Only words a wish: the page carries it out, and asks a person there before it leaves a mark. */
export type ProposingTool<Input> = Described<Input> & {
  propose: (input: Input, use: ToolUse) => AgentProposals | Promise<AgentProposals>
}
export type BrainTool<Input = never> = WorkingTool<Input> | ProposingTool<Input>

export const working = <Input>(tool: WorkingTool<Input>): BrainTool => tool as unknown as BrainTool
export const proposing = <Input>(tool: ProposingTool<Input>): BrainTool => tool as unknown as BrainTool

/** A use that can't succeed, in words for the agent. */
export class ToolFailure extends Error {}

export function connectionOf({ connection }: ToolUse) {
  if (!connection)
    throw new ToolFailure('This room has no such service. Use one of those that are connected.')
  return connection
}

export const connectionId = z.string().describe('The number of one of the connected services.')

export const inRoom = (use: ToolUse) => {
  const { id, name, projectId } = connectionOf(use)
  return { projectId, roomId: use.room.id, connectionId: id, connectionName: name }
}

/** What a service refuses, an agent may do better: it hears why. */
export function inWords(error: unknown): never {
  throw error instanceof Refusal ? new ToolFailure(error.message) : error
}
