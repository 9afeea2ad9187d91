/*
 * Reads what an installation needs and hands it to Installation once all of it is there. The
 * reading has two steps, because the agent and its permissions are found by an id that only the
 * listing holds. Until there is a value StillReading stands in, and a finished reading with a part
 * missing shows the unavailable state.
 */
import { alertCircleOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  localizedAgentName,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  StillReading,
  useReading,
} from '../../kit/index.ts'
import { Installation } from './Installation.tsx'

export function MarketplaceInstallScreen() {
  const { t } = useTranslation()
  const { listingId = '' } = useScreenParams()
  const { platform } = useAi()
  // Keyed by listingId, the only screen parameter that the reading uses.
  const reading = useReading(async () => {
    // These three don't depend on each other, so they run side by side; if one rejects, the whole
    // reading does.
    const [listing, projects, manageable] = await Promise.all([
      platform.getListing(listingId),
      platform.listProjects(),
      platform.listManageableProjectIds(),
    ])
    // Without a listing the empty array leaves agent and permissions undefined, which the render
    // below takes as unavailable.
    const [agent, permissions] = listing
      ? await Promise.all([
          platform.getAgentTemplate(listing.agentTemplateId),
          platform.getAgentPermissions(listing.agentTemplateId),
        ])
      : []
    // Keeps the order of listProjects: projects a, b, c with manageable c, a give a, c.
    return { listing, agent, permissions, projects: projects.filter(({ id }) => manageable.includes(id)) }
  }, listingId)
  // The empty object allows destructuring before there is a value; all four are then undefined.
  const { listing, agent, permissions, projects } = reading.value ?? {}

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.install.title')}
        subtitle={listing && localizedAgentName(t, listing.agentTemplateId, listing.title)}
      />
      {listing && agent && permissions && projects ? (
        <Installation listing={listing} agent={agent} permissions={permissions} projects={projects} />
      ) : reading.value ? (
        <PlatformState
          icon={alertCircleOutline}
          title={t('aiPlatform.states.unavailable')}
          description={t('aiPlatform.states.unavailableHint')}
        />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
