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

const links = [
  {
    id: 'projects',
    icon: folderOpenOutline,
    title: 'Проекты',
    hint: 'Комнаты, агенты и данные каждого бизнеса',
    path: '/projects',
  },
  {
    id: 'agents',
    icon: sparklesOutline,
    title: 'Мои AI-агенты',
    hint: 'Создание и настройка без кода',
    path: '/agents',
  },
  {
    id: 'marketplace',
    icon: storefrontOutline,
    title: 'Маркетплейс AI-агентов',
    hint: 'Готовые специалисты Talvek и сообщества',
    path: '/marketplace',
  },
  {
    id: 'creator',
    icon: statsChartOutline,
    title: 'Студия создателя',
    hint: 'Публикация, аналитика и доходы',
    path: '/creator',
  },
  {
    id: 'connections',
    icon: linkOutline,
    title: 'Подключения',
    hint: 'API, OAuth и инструменты проектов',
    path: '/connections',
  },
  {
    id: 'browser',
    icon: globeOutline,
    title: 'Браузерные сессии',
    hint: 'Защищённые общие веб-сессии',
    path: '/browser-sessions',
  },
] as const

/** The ways to the AI screens. Their words come with those screens; until then they are Russian. */
export function AiWorkspace() {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <section>
      <h2 className={css.caption}>
        {t('aiPlatform.profile.aiWorkspace', { defaultValue: 'AI И АВТОМАТИЗАЦИЯ' })}
      </h2>
      <div className={css.card}>
        {links.map(({ id, icon, title, hint, path }) => (
          <SettingsRow
            key={id}
            icon={icon}
            title={t(`aiPlatform.profile.${id}`, { defaultValue: title })}
            subtitle={t(`aiPlatform.profile.${id}Hint`, { defaultValue: hint })}
            onPress={() => router.push(path)}
          />
        ))}
      </div>
    </section>
  )
}
