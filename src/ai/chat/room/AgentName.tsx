/*
 * Renders the line above an agent's message: emoji and translated name, a badge, the model label
 * and, except for the ids in BRAINS, the role. AgentName settles who speaks, while Model decides
 * from the model's kind whether the label is left out, plain text or a button that leads to a
 * model page.
 */
import { chevronForward } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import type { MessageAgent } from '../../../messaging/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import { localizedAgentName, localizedAgentRole } from '../../kit/labels.ts'
import { agentModelLabel } from '../modelLabel.ts'
import css from './AgentName.module.css'

const OURS = new Set([
  'ruvo-ai',
  'ruvo-ai-activity',
  'ruvo-brain',
  'marketing-manager',
  'analytics-agent',
  'creative-agent',
  'video-agent',
  'ads-operator',
  'content-planner',
  'support-agent',
])
/** The Brain needs no introduction. */
const BRAINS = ['ruvo-ai', 'ruvo-ai-activity', 'ruvo-brain', 'ruvo-ai-error']

/** Above what an agent writes: who it is, and which model spoke. */
export function AgentName({ agent, roomId }: { agent: MessageAgent; roomId: string }) {
  const { t } = useTranslation()
  const { id, name, role, emoji } = agent
  // An id outside the set still counts by its prefix: 'ruvo-core-039' gets the 'AI · RUVO' badge,
  // an unlisted 'my-agent' just 'AI'.
  const isOurs = OURS.has(id) || id.startsWith('ruvo-core-')
  return (
    <div className={css.agent}>
      <div className={css.line}>
        <b className={css.name} dir="auto">
          {emoji} {localizedAgentName(t, id, name)}
        </b>
        <i className={css.badge}>{isOurs ? 'AI · RUVO' : 'AI'}</i>
        <Model agent={agent} roomId={roomId} />
      </div>
      {!BRAINS.includes(id) && role && <p className={css.role}>{localizedAgentRole(t, id, role)}</p>}
    </div>
  )
}

function Model({ agent: { id, model }, roomId }: { agent: MessageAgent; roomId: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  // Hooks stand above this return, because React needs them in the same order on each render.
  if (model?.kind === 'tool') return null
  // A message without a model gets 'LLM · AUTO' and skips the plain label below, so it can still
  // be pressed.
  const label = model ? agentModelLabel(model, t('aiPlatform.models.noLlmWorkflow')) : 'LLM · AUTO'
  if (model && model.kind !== 'llm') {
    return (
      <span className={css.model} aria-label={`${label}. ${t('aiPlatform.models.executionLabel')}`}>
        {label}
      </span>
    )
  }

  function open() {
    // This id has its model page inside the room, so it needs roomId; others go by agent id, with
    // 'server-agent' mapped to 'ruvo-core-039'.
    if (id === 'ruvo-brain') router.push('/rooms/[roomId]/brain/model', { roomId })
    else router.push('/agents/[agentId]/model', { agentId: id === 'server-agent' ? 'ruvo-core-039' : id })
  }
  return (
    <HapticPressable
      aria-label={`${label}. ${t('aiPlatform.models.openHint')}`}
      className={css.model}
      onPress={(event) => {
        event.stopPropagation() // the bubble isn't meant
        open()
      }}
    >
      {label}
      <Icon icon={chevronForward} size={12} />
    </HapticPressable>
  )
}
