/*
 * Lists the services connected to the project behind `target`, which is either that project or a
 * room in it. `useReading` reads anew when the target changes and drops an answer that comes too
 * late for the old one. Type and id together tell targets apart, as a project and a room might
 * share an id.
 */
import { linkOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  AppChip,
  Chips,
  ListStillReading,
  localizedConnectionName,
  SectionTitle,
  useReading,
} from '../../kit/index.ts'
import css from './Installation.module.css'
import type { Target } from './targets.ts'

/** What an agent will find where it is installed. */
export function ConnectedServices({ target }: { target: Target | undefined }) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const {
    value: connected,
    failed,
    again,
  } = useReading(
    async () => {
      // With no target yet the list is empty rather than unread, so no spinner turns for something
      // nobody has asked for.
      if (!target) return []
      // A room takes two requests, one after the other; if either fails, the whole reading has
      // failed.
      const projectId =
        target.type === 'project'
          ? target.id
          : (await platform.getRoomOverview(target.id)).workspace?.projectId
      // A room without a project has no connections to ask for, which is no failure.
      if (!projectId) return []
      return (await platform.listProjectConnections(projectId)).filter(({ status }) => status === 'connected')
    },
    target ? target.type + target.id : '',
  )

  return (
    <>
      <SectionTitle>{t('aiPlatform.install.connections')}</SectionTitle>
      <p className={css.hint}>
        Доступные сейчас сервисы выбранной комнаты/проекта. После подключения нового совместимого сервиса
        агент обнаружит его автоматически.
      </p>
      {!connected ? (
        <ListStillReading again={failed ? again : undefined} />
      ) : connected.length ? (
        <Chips>
          {connected.map(({ id, type }) => (
            <AppChip
              key={id}
              icon={linkOutline}
              label={localizedConnectionName(t, type, type.replaceAll('-', ' '))}
            />
          ))}
        </Chips>
      ) : (
        <p className={css.hint}>Подключённых сервисов пока нет.</p>
      )}
    </>
  )
}
