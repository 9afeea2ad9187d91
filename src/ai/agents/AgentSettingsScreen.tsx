/*
 * Lists what can be set for an agent, in two titled groups, under the agent's name. The rows come
 * from a constant table, and the one thing read from the platform is the agent, for the subtitle.
 * So the rows are there at once, while a blank holds the place of the name.
 */
import {
  albumsOutline,
  documentTextOutline,
  linkOutline,
  pulseOutline,
  shieldOutline,
  sparklesOutline,
} from 'ionicons/icons'
import { Fragment } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import {
  ActionRow,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  RowsCard,
  SectionTitle,
  localizedAgentName,
  useReading,
} from '../kit/index.ts'

/**
 * An id does three jobs: React key, end of the title's text key, and last part of the route.
 * 'model' is titled by aiPlatform.agent.model and opens /agents/[agentId]/model, so renaming an id
 * means changing the text and the route with it.
 */
const sections = [
  {
    title: 'behavior',
    rows: [
      { id: 'instructions', icon: documentTextOutline, hint: 'aiPlatform.agent.instructionsHint' },
      { id: 'model', icon: sparklesOutline, hint: 'aiPlatform.models.auto', leads: true },
      { id: 'permissions', icon: shieldOutline, hint: 'aiPlatform.autonomy.approval', leads: true },
    ],
  },
  {
    title: 'data',
    rows: [
      { id: 'services', icon: linkOutline, hint: 'aiPlatform.agent.servicesHint' },
      { id: 'memory', icon: albumsOutline, hint: 'aiPlatform.agent.memoryHint' },
      { id: 'activity', icon: pulseOutline, hint: 'aiPlatform.agent.activityHint', leads: true },
    ],
  },
] as const

/** As high as a name: the title stays where it is. */
const NO_NAME_YET = '\u00a0'

export function AgentSettingsScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { agentId = '' } = useScreenParams()
  const { platform } = useAi()
  // The value is undefined until it has been read, and so is the name; NO_NAME_YET is passed on in
  // that case.
  const { value: agent } = useReading(() => platform.getAgentTemplate(agentId), agentId)
  // After id, icon and hint are taken out, a row holds at most leads. It is the presence of that
  // key that counts, not its value: leads: false would still make the row open a screen. Rows
  // without it get no press handler.
  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.agent.settings')}
        subtitle={localizedAgentName(t, agentId, agent?.name ?? NO_NAME_YET)}
      />
      <PlatformContent>
        {sections.map(({ title, rows }) => (
          <Fragment key={title}>
            <SectionTitle>{t(`aiPlatform.agent.${title}`)}</SectionTitle>
            <RowsCard>
              {rows.map(({ id, icon, hint, ...row }) => (
                <ActionRow
                  key={id}
                  icon={icon}
                  title={t(`aiPlatform.agent.${id}`)}
                  subtitle={t(hint)}
                  onPress={
                    'leads' in row ? () => router.push(`/agents/[agentId]/${id}`, { agentId }) : undefined
                  }
                />
              ))}
            </RowsCard>
          </Fragment>
        ))}
      </PlatformContent>
    </PlatformScreen>
  )
}
