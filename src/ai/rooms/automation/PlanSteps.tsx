import { useTranslation } from '../../../i18n/index.ts'
import { localizedWorkflowText } from '../../brain/workflowText.ts'
import type { RoomWorkflow } from '../../data/index.ts'
import { SurfaceCard } from '../../kit/index.ts'
import css from './PlanSteps.module.css'

export function PlanSteps({ steps }: Pick<RoomWorkflow, 'steps'>) {
  const { language } = useTranslation()
  return (
    <SurfaceCard>
      <ol className={css.steps}>
        {steps.map(({ id, position, title, objective }) => (
          <li key={id}>
            <i>{position + 1}</i>
            <div>
              <b>{localizedWorkflowText(language, title)}</b>
              {objective && <p>{localizedWorkflowText(language, objective)}</p>}
            </div>
          </li>
        ))}
      </ol>
    </SurfaceCard>
  )
}
