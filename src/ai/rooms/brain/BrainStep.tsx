/*
 * Adds tags to a plan's step: who does it, its risk unless that is low, and what it waits for. The
 * tags are passed to PlanStep as children.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { OFFICIAL_AGENT_TEMPLATES, type RoomWorkflow } from '../../data/index.ts'
import { localizedAgentName } from '../../kit/index.ts'
import { PlanStep } from '../parts/PlanStep.tsx'
import css from './BrainStep.module.css'
import { wordsIn } from './words.ts'

const VERIFY = 'brain_verify'

/** Who does what, and what it takes. */
export function BrainStep({ step, number }: { step: RoomWorkflow['steps'][number]; number: number }) {
  const { t, language } = useTranslation()
  const words = wordsIn(language)
  const { key, agentTemplateId: agentId, risk, waitingFor } = step
  const isCheck = key === VERIFY
  const agent = OFFICIAL_AGENT_TEMPLATES.find(({ id }) => id === agentId)
  // The checking step is named by its key, whatever agent it has. For others an agent missing from
  // the templates shows its bare id, and without an id there is no tag.
  const who = isCheck ? words.verified : agent ? localizedAgentName(t, agent.id, agent.name) : agentId
  // 'none' gives no tag; a value other than approval or connection gets the general word for
  // waiting.
  const waiting =
    waitingFor === 'none'
      ? undefined
      : waitingFor === 'approval'
        ? words.approval
        : waitingFor === 'connection'
          ? words.connections
          : words.waiting

  return (
    <PlanStep step={step} mark={isCheck ? '🧠' : number}>
      <div className={css.tags}>
        {who && <i>{who}</i>}
        {risk !== 'low' && <i data-risk={risk}>{t(`aiPlatform.chat.risk.${risk}`)}</i>}
        {waiting && <i>{waiting}</i>}
      </div>
    </PlanStep>
  )
}
