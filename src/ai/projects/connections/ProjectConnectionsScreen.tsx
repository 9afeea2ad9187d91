/*
 * Reads a project's connections and shows them as two lists: those it has and those it could have.
 * Both come from one reading, so a connection stands in exactly one of them. A row of the first
 * list manages its connection and has everything read again after a disconnection; a row of the
 * second goes straight to connecting. An empty first list gets a notice.
 */
import { linkOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  RowsCard,
  SectionTitle,
  StillReading,
  useReading,
} from '../../kit/index.ts'
import { ConnectedRow } from './ConnectedRow.tsx'
import { ConnectionRow } from './ConnectionRow.tsx'
import { useOpenConnection } from './useOpenConnection.ts'

export function ProjectConnectionsScreen() {
  const { t } = useTranslation()
  const { projectId = '' } = useScreenParams()
  const { platform } = useAi()
  const reading = useReading(() => platform.listProjectConnections(projectId), projectId)
  const open = useOpenConnection()
  // Anything but "available" belongs here, so an expired connection stays in this list, where its
  // row offers to reconnect it.
  const connected = reading.value?.filter(({ status }) => status !== 'available')
  // Undefined until the reading has a value, like the list above. Empty arrays are truthy, so a
  // project without connections still gets the full screen.
  const available = reading.value?.filter(({ status }) => status === 'available')

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.connections.title')}
        subtitle={t('aiPlatform.connections.subtitle')}
      />
      {connected && available ? (
        <PlatformContent>
          <SectionTitle>{t('aiPlatform.connections.connected')}</SectionTitle>
          {connected.length ? (
            <RowsCard>
              {connected.map((connection) => (
                <ConnectedRow key={connection.id} connection={connection} onDisconnected={reading.again} />
              ))}
            </RowsCard>
          ) : (
            <PlatformState
              icon={linkOutline}
              title={t('aiPlatform.connections.none')}
              description={t('aiPlatform.connections.noneHint')}
            />
          )}
          <SectionTitle>{t('aiPlatform.connections.available')}</SectionTitle>
          <RowsCard>
            {available.map((connection) => (
              <ConnectionRow
                key={connection.id}
                connection={connection}
                badge={t('aiPlatform.connections.connect')}
                onPress={() => open(connection)}
              />
            ))}
          </RowsCard>
        </PlatformContent>
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
