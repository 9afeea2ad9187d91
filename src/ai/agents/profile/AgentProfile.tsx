/*
 * Shows the profile of one agent: who it is, what it can do, what it needs, and the ways to
 * install, set up or delete it. What a visitor is offered follows from two facts worked out first,
 * the owner and the listing. The listing opens the way to installing, and ownership adds the parts
 * meant for the agent's own maker. All navigation carries the agent or listing id in the route.
 */
import {
  addCircleOutline,
  extensionPuzzleOutline,
  gitCompareOutline,
  linkOutline,
  optionsOutline,
} from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import type { AgentDraft, AgentTemplate, ModelStrategy } from '../../data/index.ts'
import {
  ActionRow,
  AppChip,
  capabilityLabel,
  Chips,
  localizedAgentDescription,
  localizedAgentName,
  localizedConnectionName,
  PlatformContent,
  PrimaryButton,
  RowsCard,
  SectionTitle,
  Stack,
  SurfaceCard,
} from '../../kit/index.ts'
import css from './AgentProfile.module.css'
import { AgentTitle } from './AgentTitle.tsx'
import { ControlRows } from './ControlRows.tsx'
import { DeleteAgentButton } from './DeleteAgentButton.tsx'
import { standingOf } from './standing.ts'

/**
 * Strategy and draft may be undefined; the profile is drawn without waiting for them. The strategy
 * is only passed on to the control rows, and the draft only helps to work out the standing.
 */
type Props = { agent: AgentTemplate; strategy: ModelStrategy | undefined; draft: AgentDraft | undefined }

export function AgentProfile({ agent, strategy, draft }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { id, capabilities, requiredConnectionTypes: services } = agent
  // Both values steer the page: a missing listing marks the title as a draft and disables
  // installing, and the owner "self" changes the button's label and adds the delete button.
  const { owner, listingId } = standingOf(agent, draft)
  // The fallback uses || because a draft may have an empty name, which ?? would let through. The
  // same name goes to the title and to the delete button.
  const name = localizedAgentName(t, id, agent.name) || t('aiPlatform.agents.untitled')
  // Undefined without a listing, since the route needs its id. One value thus governs both places
  // that lead there: the main button is disabled, and the row of services gets no press handler.
  const install = listingId ? () => router.push('/marketplace/[listingId]/install', { listingId }) : undefined

  // The workspace section needs both ownership and a listing, as its row opens that listing.
  // Capabilities vanish when there are none, while the requirements section always stays: two
  // services are joined as "A · B." followed by the hint that they aren't connected automatically,
  // and an empty list gives a sentence saying none are required.
  return (
    <PlatformContent>
      <AgentTitle agent={agent} name={name} owner={owner} isDraft={!listingId} />
      <PrimaryButton
        icon={addCircleOutline}
        label={t(owner === 'self' ? 'aiPlatform.agent.connect' : 'aiPlatform.agent.add')}
        disabled={!install}
        onPress={() => install?.()}
      />
      {owner === 'self' && listingId && (
        <>
          <SectionTitle>{t('aiPlatform.agent.workspace')}</SectionTitle>
          <RowsCard>
            <ActionRow
              icon={gitCompareOutline}
              title={t('aiPlatform.agent.placements')}
              subtitle={t('aiPlatform.agent.placementsHint')}
              onPress={() => router.push('/marketplace/[listingId]', { listingId })}
            />
          </RowsCard>
        </>
      )}
      <SectionTitle>{t('aiPlatform.agent.about')}</SectionTitle>
      <SurfaceCard>
        <p className={css.about}>{localizedAgentDescription(t, id, agent.description)}</p>
      </SurfaceCard>
      {capabilities.length > 0 && (
        <>
          <SectionTitle>Capabilities</SectionTitle>
          <SurfaceCard>
            <Chips>
              {capabilities.map((capability) => (
                <AppChip key={capability} icon={extensionPuzzleOutline} label={capabilityLabel(capability)} />
              ))}
            </Chips>
            <p className={css.note}>
              Конкретные инструменты и сервисы подбираются динамически из текущей AI-комнаты.
            </p>
          </SurfaceCard>
        </>
      )}
      <SectionTitle>{t('aiPlatform.agent.requirements')}</SectionTitle>
      <RowsCard>
        <ActionRow
          icon={linkOutline}
          title={t('aiPlatform.agent.services')}
          subtitle={
            services.length > 0
              ? `${services.map((type) => localizedConnectionName(t, type, type)).join(' · ')}. ${t('aiPlatform.agent.notConnectedAutomatically')}`
              : t('aiPlatform.agent.noRequiredServices')
          }
          onPress={install}
        />
      </RowsCard>
      <SectionTitle>{t('aiPlatform.agent.control')}</SectionTitle>
      <ControlRows agentId={id} strategy={strategy} />
      <div className={css.last}>
        <Stack>
          <PrimaryButton
            secondary
            icon={optionsOutline}
            label={t('aiPlatform.agent.advanced')}
            onPress={() => router.push('/agents/[agentId]/settings', { agentId: id })}
          />
          {owner === 'self' && <DeleteAgentButton agentId={id} name={name} />}
        </Stack>
      </div>
    </PlatformContent>
  )
}
