/*
 * Shows a connection that a project already has, and what can be done with it. A press reads its
 * details and offers to reconnect or disconnect; servers skip that and are opened directly.
 * Disconnecting asks once more, and the parent hears of it only after it succeeded, so that it can
 * refresh its list.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { ProjectConnection } from '../../data/index.ts'
import { localizedConnectionName, useAlerts } from '../../kit/index.ts'
import { connectionDetails } from './connectionDetails.ts'
import { ConnectionRow } from './ConnectionRow.tsx'
import { connectionTitle } from './connectionTitle.ts'
import { useOpenConnection } from './useOpenConnection.ts'

type Props = { connection: ProjectConnection; onDisconnected: () => void }

export function ConnectedRow({ connection, onDisconnected }: Props) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { showAlert, askBefore, tellFailure } = useAlerts()
  const open = useOpenConnection()
  const { id, projectId, type, name, status } = connection
  const tellProblem = (error: unknown) => tellFailure(t('aiPlatform.connections.errorTitle'), error)

  // The details are read at the press and not with the list. They fill the message, with the title
  // standing in when none can be shown, and go along to `open` for a reconnection.
  async function showDetails() {
    try {
      const known = await platform.getProjectConnectionDetails(projectId, id)
      showAlert(
        t('aiPlatform.connections.manageConnectionTitle'),
        connectionDetails(t, known) || connectionTitle(t, connection),
        [
          { text: t('aiPlatform.cancel'), style: 'cancel' },
          { text: t('aiPlatform.connections.reconnect'), onPress: () => open(connection, known) },
          { text: t('aiPlatform.connections.disconnect'), style: 'destructive', onPress: askToDisconnect },
        ],
        { tone: 'info' },
      )
    } catch (error) {
      // A failed reading shows the error in place of the dialog, so nothing can be disconnected
      // from there.
      tellProblem(error)
    }
  }
  // The second handler of `then` hears of a failed disconnection, and the row stays as it was.
  const askToDisconnect = () =>
    askBefore(
      {
        title: t('aiPlatform.connections.disconnectTitle'),
        message: t('aiPlatform.connections.disconnectHint', { name: localizedConnectionName(t, type, name) }),
        action: t('aiPlatform.connections.disconnect'),
      },
      () => void platform.disconnectProjectService(projectId, id).then(onDisconnected, tellProblem),
    )

  return (
    <ConnectionRow
      connection={connection}
      badge={t(`aiPlatform.connections.status.${status}`)}
      onPress={() => (type === 'ssh-server' ? open(connection) : void showDetails())}
    />
  )
}
