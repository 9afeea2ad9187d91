/*
 * Draws the head of an agent's profile: its face, its name, a chip telling whose it is, a second
 * chip while it is a draft, and its localized role. Nothing is loaded or decided here: the owner
 * comes in ready, in the terms of standingOf, and is looked up in a table.
 */
import { createOutline, peopleOutline, personCircleOutline, shieldCheckmark } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import type { AgentTemplate } from '../../data/index.ts'
import { AgentFace, AppChip, localizedAgentRole } from '../../kit/index.ts'
import css from './AgentTitle.module.css'
import type { Standing } from './standing.ts'

/**
 * Keyed by the owner values that standingOf returns, so a new one there needs an entry here before
 * the lookup compiles. The labels are translation keys, not texts.
 */
const owners = {
  talvek: { icon: shieldCheckmark, label: 'aiPlatform.official' },
  self: { icon: personCircleOutline, label: 'aiPlatform.agent.yours' },
  community: { icon: peopleOutline, label: 'aiPlatform.marketplace.community' },
} as const

type Props = { agent: AgentTemplate; name: string; owner: Standing['owner']; isDraft: boolean }

export function AgentTitle({ agent: { id, avatar, role }, name, owner, isDraft }: Props) {
  const { t } = useTranslation()
  const { icon, label } = owners[owner]
  return (
    <div className={css.title}>
      <AgentFace id={id} avatar={avatar} size={84} />
      <h2>{name}</h2>
      <div className={css.marks}>
        <AppChip icon={icon} label={t(label)} />
        {isDraft && <AppChip icon={createOutline} label={t('aiPlatform.creator.status.draft')} />}
      </div>
      <p>{localizedAgentRole(t, id, role)}</p>
    </div>
  )
}
