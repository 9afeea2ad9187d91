/*
 * Lists a plan's steps in a card, marking each with its position plus one, so position 0 shows 1.
 */
import type { RoomWorkflow } from '../../data/index.ts'
import { SurfaceCard } from '../../kit/index.ts'
import { PlanStep } from '../parts/PlanStep.tsx'

export const PlanSteps = ({ steps }: Pick<RoomWorkflow, 'steps'>) => (
  <SurfaceCard>
    <ol>
      {steps.map((step) => (
        <PlanStep key={step.id} step={step} mark={step.position + 1} />
      ))}
    </ol>
  </SurfaceCard>
)
