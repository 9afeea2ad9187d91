/*
 * Frames the creator's studio: a header, chips to switch sections, and the view of the current
 * one. The figures for all sections are read together here and handed down as one studio object,
 * so the views load nothing themselves. Switching replaces the route instead of pushing one, which
 * keeps the sections from piling up in the history.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  AppChip,
  Chips,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  ReadAgainRow,
  StillReading,
  useReading,
} from '../../kit/index.ts'
import css from './CreatorDashboardScreen.module.css'
import { pathOf, type Section, SECTIONS, type Studio } from './figures.ts'
import { StudioAgents } from './StudioAgents.tsx'
import { StudioAnalytics } from './StudioAnalytics.tsx'
import { StudioEarnings } from './StudioEarnings.tsx'
import { StudioOverview } from './StudioOverview.tsx'

/**
 * The views take the same props, so the section alone picks one.
 */
const views = {
  overview: StudioOverview,
  agents: StudioAgents,
  analytics: StudioAnalytics,
  earnings: StudioEarnings,
}

export function CreatorDashboardScreen({ section = 'overview' }: { section?: Section }) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  // One failed request fails the whole reading, so a view never gets stats without their config or
  // drafts.
  const reading = useReading(async (): Promise<Studio> => {
    const [stats, config, drafts] = await Promise.all([
      platform.getCreatorStats(),
      platform.getMarketplaceConfig(),
      platform.listAgentDrafts(),
    ])
    return { stats, config, drafts }
  })
  // Capitalized because JSX would take a lowercase name for an HTML tag.
  const View = views[section]

  // When a later reading fails, the figures already known stay visible with a retry row above
  // them; StillReading stands in only while there are none.
  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.creator.title')}
        subtitle={t(`aiPlatform.creator.sections.${section}`)}
      />
      <PlatformContent>
        <Chips>
          {SECTIONS.map((id) => (
            <AppChip
              key={id}
              label={t(`aiPlatform.creator.${id}`)}
              active={id === section}
              onPress={() => router.replace(pathOf(id))}
            />
          ))}
        </Chips>
        {reading.value && reading.failed && (
          <div className={css.again}>
            <ReadAgainRow onPress={reading.again} />
          </div>
        )}
        {reading.value ? <View studio={reading.value} /> : <StillReading reading={reading} />}
      </PlatformContent>
    </PlatformScreen>
  )
}
