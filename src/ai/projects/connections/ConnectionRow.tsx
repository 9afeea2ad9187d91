/*
 * Draws a connection as a row, with icon, tone and texts taken from its type and status; what a
 * press does is up to the caller.
 */
import { useTranslation } from '../../../i18n/index.ts'
import type { ProjectConnection } from '../../data/index.ts'
import { ActionRow, connectionIcon, localizedConnectionPurpose } from '../../kit/index.ts'
import { connectionTitle } from './connectionTitle.ts'

/**
 * Has to cover each status, as the row looks its tone up without a fallback.
 */
const tones = { connected: 'success', expired: 'warning', available: 'primary' } as const

/**
 * The badge is ignored for servers, which have a fixed one.
 */
type Props = { connection: ProjectConnection; badge: string; onPress: () => void }

export function ConnectionRow({ connection, badge, onPress }: Props) {
  const { t } = useTranslation()
  const { type, purpose, status } = connection
  return (
    <ActionRow
      icon={connectionIcon(type)}
      tone={tones[status]}
      title={connectionTitle(t, connection)}
      subtitle={localizedConnectionPurpose(t, type, purpose)}
      badge={type === 'ssh-server' ? t('aiPlatform.connections.manageServers') : badge}
      onPress={onPress}
    />
  )
}
