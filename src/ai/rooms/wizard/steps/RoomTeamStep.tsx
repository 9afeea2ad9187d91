/*
 * Shows the team step of the room wizard: the agents the plan proposes, then the remaining ones
 * behind a search. It renders from the state it is given and keeps just the search text itself; a
 * press on a card goes to the wizard's toggleAgent, and the changed selection comes back through
 * state. The plan decides which section a card is in, the selection whether it is marked, so a
 * deselected proposal stays in the upper section.
 */
import { sparkles } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import { Icon, SearchField } from '../../../../ui/index.ts'
import type { AgentTemplate } from '../../../data/index.ts'
import {
  AgentCard,
  localizedAgentDescription,
  localizedAgentName,
  SectionTitle,
  SurfaceCard,
} from '../../../kit/index.ts'
import { needsVideoGenerator } from '../wizard.ts'
import type { StepProps } from './props.ts'
import css from './RoomTeamStep.module.css'
import { VideoGeneratorChoice } from './VideoGeneratorChoice.tsx'

export function RoomTeamStep({ wizard, state }: StepProps) {
  const { t, language } = useTranslation()
  const { agents, plan, chosen, videoGeneratorId } = state
  const [search, setSearch] = useState('')
  // Lower-cased by the rules of the interface language, as the searched text below is, or the two
  // could differ. An empty search gives '', which every text includes, so all agents match.
  const wanted = search.trim().toLocaleLowerCase(language)

  const nameOf = ({ id, name }: AgentTemplate) => localizedAgentName(t, id, name)
  const matches = (agent: AgentTemplate) =>
    [nameOf(agent), localizedAgentDescription(t, agent.id, agent.description), agent.role, agent.category]
      .join(' ')
      .toLocaleLowerCase(language)
      .includes(wanted)
  // False for everybody while there is no plan; the whole list then falls to the lower section.
  const isProposed = ({ id }: AgentTemplate) => !!plan?.agentIds.includes(id)
  // Proposed agents are left out even when they match, so nobody appears twice. Chosen ones come
  // first: with a unchosen and b chosen the difference is 1 - 0 = 1, which puts b ahead; equal
  // ones give 0 and go on to the name comparison.
  const others = agents
    .filter((agent) => !isProposed(agent) && matches(agent))
    .toSorted(
      (a, b) =>
        Number(chosen.includes(b.id)) - Number(chosen.includes(a.id)) ||
        nameOf(a).localeCompare(nameOf(b), language),
    )
  /** What the plan wants of somebody: that says why they are here. */
  const taskOf = ({ id }: AgentTemplate) =>
    plan?.workflow.steps.find(({ agentId }) => agentId === id)?.objective

  // Serves both sections; the reason is undefined for agents outside the plan.
  const card = (agent: AgentTemplate) => (
    <AgentCard
      key={agent.id}
      compact
      agent={agent}
      reason={isProposed(agent) ? taskOf(agent) : undefined}
      selected={chosen.includes(agent.id)}
      onPress={() => wizard.toggleAgent(agent.id)}
    />
  )

  return (
    <>
      <h2 className={css.title}>{t('aiPlatform.create.teamTitle')}</h2>
      <p className={css.hint}>{t('aiPlatform.create.teamHint')}</p>
      <SurfaceCard accent style={{ marginTop: 16 }}>
        <div className={css.summary}>
          <span className={css.tile}>
            <Icon icon={sparkles} size={22} />
          </span>
          <div>
            <h3>{t(`aiPlatform.categories.${plan?.category ?? 'other'}`)}</h3>
            <p>{t('aiPlatform.create.specialists', { count: chosen.length })}</p>
          </div>
          <i>{t('aiPlatform.recommended')}</i>
        </div>
      </SurfaceCard>
      <SectionTitle>{t('aiPlatform.create.recommendedAgents')}</SectionTitle>
      <div className={css.cards}>{agents.filter(isProposed).map(card)}</div>
      {needsVideoGenerator(state) && (
        <VideoGeneratorChoice value={videoGeneratorId} onChange={wizard.chooseVideoGenerator} />
      )}
      <SectionTitle>{t('aiPlatform.create.allAgents')}</SectionTitle>
      <div className={css.search}>
        <SearchField label={t('aiPlatform.create.agentSearch')} value={search} onChangeText={setSearch} />
      </div>
      <div className={css.cards}>{others.map(card)}</div>
      {!others.length && (
        <p role="status" className={css.nobody}>
          {t('aiPlatform.create.noAgentMatches')}
        </p>
      )}
    </>
  )
}
