import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useAi } from '../AiProvider.tsx'
import type { ServerConnection } from '../data/index.ts'
import { useAlerts, useReading } from '../kit/index.ts'

/** The saved servers of a project, or of one's own, and the one that is chosen among them. */
export function useServers(projectId: string, first: string) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  const [selectedId, select] = useState(first)
  const tell = (error: unknown, otherwise: string) =>
    tellFailure(t('serverTerminal.errorTitle'), error, otherwise)

  const reading = useReading(
    () =>
      platform.listServerConnections(projectId || undefined).catch(async (error: unknown) => {
        // without a project the screen says so by itself
        const isThere = !projectId || (await platform.getProjectSummary(projectId).catch(() => true))
        if (isThere) tell(error, t('serverTerminal.unavailable'))
        throw error
      }),
    projectId,
  )
  const servers = reading.value ?? []

  /** A new one comes first. */
  function put(server: ServerConnection) {
    reading.change((shown) =>
      shown.some(({ id }) => id === server.id)
        ? shown.map((each) => (each.id === server.id ? server : each))
        : [server, ...shown],
    )
  }

  async function remove({ id }: ServerConnection) {
    try {
      await platform.deleteServerConnection(id, projectId || undefined)
      reading.change((shown) => shown.filter((server) => server.id !== id))
    } catch (error) {
      tell(error, t('serverTerminal.deleteFailed'))
    }
  }

  return {
    reading,
    servers,
    selected: servers.find(({ id }) => id === selectedId) ?? servers.at(0),
    select,
    put,
    tell,
    askToRemove: (server: ServerConnection) =>
      askBefore(
        {
          title: t('serverTerminal.deleteTitle'),
          message: t('serverTerminal.deleteHint', { name: server.name }),
          action: t('serverTerminal.delete'),
        },
        () => void remove(server),
      ),
  }
}
