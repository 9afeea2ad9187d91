/*
 * Draws an agent as a card with two uses: a choice that shows whether it is taken, or a way to
 * somewhere else. Whether `selected` is given decides between them, and without `onPress` the card
 * is disabled. The agent's id goes along with its name and description to the label helpers, and
 * with its avatar to `AgentFace`.
 */
import { checkmarkCircle, chevronForward, ellipseOutline, shieldCheckmark } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import type { AgentTemplate } from '../../data/records/index.ts'
import { localizedAgentDescription, localizedAgentName } from '../labels.ts'
import css from './AgentCard.module.css'
import { AgentFace } from './AgentFace.tsx'

type Props = {
  /**
   * These five fields are enough, so a caller needs no whole template.
   */
  agent: Pick<AgentTemplate, 'id' | 'name' | 'description' | 'avatar' | 'official'>
  /** Given, the card shows whether it is chosen; else it leads somewhere. */
  selected?: boolean
  onPress?: (() => void) | undefined
  compact?: boolean
  /** What it is wanted for here, in place of what it does anywhere. */
  reason?: string | undefined
}

/**
 * An empty `reason` counts as none: the description shows instead, and React leaves out
 * `data-reason` because its value is undefined.
 */
export function AgentCard({ agent, selected, onPress, compact = false, reason }: Props) {
  const { t } = useTranslation()
  const { id, name, description, avatar, official } = agent
  // `false` is a choice too, one not taken. Testing for truth here would give it the arrow of a
  // link.
  const isChoice = selected !== undefined
  const mark = isChoice ? (selected ? checkmarkCircle : ellipseOutline) : chevronForward

  return (
    <HapticPressable
      className={compact ? css.compact : css.card}
      aria-pressed={selected}
      disabled={!onPress}
      onPress={onPress}
    >
      <AgentFace id={id} avatar={avatar} size={compact ? 44 : 52} />
      <span className={css.words}>
        <span className={css.line}>
          <b className={css.name}>{localizedAgentName(t, id, name)}</b>
          {official && (
            <i>
              <Icon icon={shieldCheckmark} size={11} />
              RUVO
            </i>
          )}
        </span>
        <small data-reason={!!reason || undefined}>
          {reason || localizedAgentDescription(t, id, description)}
        </small>
      </span>
      <Icon icon={mark} size={isChoice ? 22 : 18} className={css.mark} />
    </HapticPressable>
  )
}
