/*
 * Lists the AI screens as a card of settings rows, each opening its own path. The rows come from
 * one table, so their order there is the order on the page.
 */
import {
  folderOpenOutline,
  globeOutline,
  linkOutline,
  sparklesOutline,
  statsChartOutline,
  storefrontOutline,
} from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import css from './Card.module.css'
import { SettingsRow } from './SettingsRow.tsx'

/**
 * An id is also part of two translation keys: `projects` needs both `aiPlatform.profile.projects`
 * and `aiPlatform.profile.projectsHint`. `as const` keeps ids and paths as literal types, so the
 * keys built from them stay exact for the type checker.
 */
const links = [
  { id: 'projects', icon: folderOpenOutline, path: '/projects' },
  { id: 'agents', icon: sparklesOutline, path: '/agents' },
  { id: 'marketplace', icon: storefrontOutline, path: '/marketplace' },
  { id: 'creator', icon: statsChartOutline, path: '/creator' },
  { id: 'connections', icon: linkOutline, path: '/connections' },
  { id: 'browser', icon: globeOutline, path: '/browser-sessions' },
] as const

/** The ways to the AI screens. */
export function AiWorkspace() {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <section>
      <h2 className={css.caption}>{t('aiPlatform.profile.aiWorkspace')}</h2>
      <div className={css.card}>
        {links.map(({ id, icon, path }) => (
          <SettingsRow
            key={id}
            icon={icon}
            title={t(`aiPlatform.profile.${id}`)}
            subtitle={t(`aiPlatform.profile.${id}Hint`)}
            onPress={() => router.push(path)}
          />
        ))}
      </div>
    </section>
  )
}
