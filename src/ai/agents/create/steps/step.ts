/*
 * The props that the steps of the agent maker share.
 */
import type { AgentMaker, AgentMakerState } from '../maker.ts'

export type StepProps = { maker: AgentMaker; state: AgentMakerState }
