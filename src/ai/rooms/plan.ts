import { VERIFY_STEP } from '../../../supabase/functions/_brain/rules/roomSetup.ts'
import type { RoomBrainOverview, RoomWorkflow } from '../data/index.ts'

/**
 * The plan that somebody has agreed with. A room that was made in a moment has none yet: what its data puts together
 * from its agents alone is for nobody to read.
 */
export function agreedPlan({ available, workflow }: RoomBrainOverview): RoomWorkflow | undefined {
  const isMadeUp = ({ key }: { key: string }) => key === VERIFY_STEP || key.startsWith('added_specialist_')
  return available || !workflow?.steps.every(isMadeUp) ? workflow : undefined
}
