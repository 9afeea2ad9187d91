import { useTranslation } from '../../../i18n/index.ts'
import { localizedWorkflowText } from '../../brain/workflowText.ts'
import { OFFICIAL_AGENT_TEMPLATES, type RoomWorkflow } from '../../data/index.ts'
import { localizedAgentName } from '../../kit/index.ts'
import css from './BrainStep.module.css'
import { wordsIn } from './words.ts'

const VERIFY = 'brain_verify'

/** Who does what, and what it takes. */
export function BrainStep({ step, number }: { step: RoomWorkflow['steps'][number]; number: number }) {
  const { t, language } = useTranslation()
  const words = wordsIn(language)
  const { key, title, objective, agentTemplateId: agentId, risk, waitingFor } = step
  const isCheck = key === VERIFY
  const agent = OFFICIAL_AGENT_TEMPLATES.find(({ id }) => id === agentId)
  const who = isCheck ? words.verified : agent ? localizedAgentName(t, agent.id, agent.name) : agentId
  const waiting =
    waitingFor === 'none'
      ? undefined
      : waitingFor === 'approval'
        ? words.approval
        : waitingFor === 'connection'
          ? words.connections
          : words.waiting

  return (
    <li className={css.step}>
      <span className={isCheck ? css.check : css.number}>{isCheck ? '🧠' : number}</span>
      <div>
        <b>{localizedWorkflowText(language, title)}</b>
        {objective && <p>{localizedWorkflowText(language, objective)}</p>}
        <div className={css.tags}>
          {who && <i>{who}</i>}
          {risk !== 'low' && <i data-risk={risk}>{t(`aiPlatform.chat.risk.${risk}`)}</i>}
          {waiting && <i>{waiting}</i>}
        </div>
      </div>
    </li>
  )
}
