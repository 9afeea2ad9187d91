/*
 * Lists the person's own agents above the featured official ones, with a button that starts a new
 * one. Own agents are read from the platform; official ones come from a constant list and need no
 * waiting. Both kinds open the same agent route by id. A failed reading leaves the rest of the
 * screen usable and offers to read again in place of the own agents.
 */
import { add } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import { OFFICIAL_AGENT_TEMPLATES } from '../data/index.ts'
import {
  AgentCard,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  ReadAgainRow,
  SectionTitle,
  Stack,
  SurfaceCard,
  useReading,
} from '../kit/index.ts'
import css from './AgentsScreen.module.css'
import { OwnAgentCard } from './OwnAgentCard.tsx'

const SHOWN_FIRST = 25
/**
 * Filtered before it is cut, so up to 25 featured agents are shown, wherever they stand in the
 * list. It is worked out once, when the module loads.
 */
const featured = OFFICIAL_AGENT_TEMPLATES.filter((agent) => agent.featured).slice(0, SHOWN_FIRST)

export function AgentsScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  // The method is handed over detached from platform, so it mustn't rely on this.
  const { value, failed, again } = useReading(platform.listAgentDrafts)
  const own = value ?? []
  const open = (agentId: string) => router.push('/agents/[agentId]', { agentId })

  // With no own agents and no failure, the "my" heading is left out as well as the cards. After a
  // failure the heading stays, to stand above the row that reads again; drafts that are there win
  // over that row.
  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.agents.title')} subtitle={t('aiPlatform.agents.subtitle')} />
      <PlatformContent expecting={!value && !failed}>
        <Stack>
          <SurfaceCard accent>
            <div className={css.invitation}>
              <i>{t('aiPlatform.agents.simple')}</i>
              <h2>{t('aiPlatform.agents.hero')}</h2>
              <p>{t('aiPlatform.agents.heroHint')}</p>
            </div>
          </SurfaceCard>
          <PrimaryButton
            icon={add}
            label={t('aiPlatform.agents.create')}
            onPress={() => router.push('/agents/create')}
          />
        </Stack>
        {(own.length > 0 || failed) && <SectionTitle>{t('aiPlatform.agents.my')}</SectionTitle>}
        <Stack>
          {own.length > 0
            ? own.map((draft) => <OwnAgentCard key={draft.id} draft={draft} onPress={() => open(draft.id)} />)
            : failed && <ReadAgainRow onPress={again} />}
        </Stack>
        <SectionTitle>{t('aiPlatform.agents.official')}</SectionTitle>
        <Stack>
          {featured.map((agent) => (
            <AgentCard key={agent.id} agent={agent} onPress={() => open(agent.id)} />
          ))}
        </Stack>
      </PlatformContent>
    </PlatformScreen>
  )
}
