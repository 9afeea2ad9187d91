import type { ReactNode } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { localizedWorkflowText } from '../../brain/workflowText.ts'
import type { RoomWorkflow } from '../../data/index.ts'
import css from './PlanStep.module.css'

type Props = {
  step: Pick<RoomWorkflow['steps'][number], 'title' | 'objective'>
  /** Its number, or what stands for it on a filled ground. */
  mark: number | string
  children?: ReactNode
}

/** A line in the plan of a room. */
export function PlanStep({ step: { title, objective }, mark, children }: Props) {
  const { language } = useTranslation()
  return (
    <li className={css.step}>
      <span className={typeof mark === 'string' ? css.filled : css.mark}>{mark}</span>
      <div>
        <b>{localizedWorkflowText(language, title)}</b>
        {objective && <p>{localizedWorkflowText(language, objective)}</p>}
        {children}
      </div>
    </li>
  )
}
