/*
 * Tells that a project wasn't found and can lead to the list of projects, replacing this screen so
 * that going back doesn't return to it.
 */
import { folderOpenOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { PlatformState } from '../kit/index.ts'

/**
 * leadsBack decides only whether the action gets a label.
 */
export function NoSuchProject({ leadsBack = false }: { leadsBack?: boolean }) {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <PlatformState
      icon={folderOpenOutline}
      title={t('aiPlatform.projects.notFound')}
      description={t('aiPlatform.projects.notFoundHint')}
      actionLabel={leadsBack ? t('aiPlatform.projects.backToProjects') : undefined}
      onAction={() => router.replace('/projects')}
    />
  )
}
