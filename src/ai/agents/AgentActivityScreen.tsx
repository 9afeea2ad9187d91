/*
 * Shows the activity page with no entries: a header, a row of filter chips, a heading for today
 * and the empty state below. It reads no data and takes no agent id, so it renders the same for an
 * agent and for a project.
 */
import { pulseOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import {
  AppChip,
  Chips,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  SectionTitle,
} from '../kit/index.ts'

/**
 * An id is both the React key and the end of a text key: 'read' is labelled by
 * aiPlatform.activity.filters.read, so a new id needs a text too.
 */
const filters = ['all', 'read', 'changes', 'browser', 'approvals', 'errors'] as const

/** Of an agent, and of a project. Nothing is written down for it yet. */
export function AgentActivityScreen() {
  const { t } = useTranslation()
  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.activity.title')} subtitle={t('aiPlatform.activity.subtitle')} />
      <PlatformContent>
        <Chips>
          {filters.map((filter) => (
            <AppChip
              key={filter}
              label={t(`aiPlatform.activity.filters.${filter}`)}
              active={filter === 'all'}
            />
          ))}
        </Chips>
        <SectionTitle>{t('aiPlatform.activity.today')}</SectionTitle>
      </PlatformContent>
      <PlatformState
        icon={pulseOutline}
        title={t('aiPlatform.activity.empty')}
        description={t('aiPlatform.activity.emptyHint')}
      />
    </PlatformScreen>
  )
}
