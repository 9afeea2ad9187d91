import { createOutline, serverOutline, trashOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { IconButton } from '../../../ui/index.ts'
import type { ServerConnection } from '../../data/index.ts'
import { ActionRow, RowsCard } from '../../kit/index.ts'
import { addressOf } from './addresses.ts'
import css from './servers.module.css'

type Props = {
  servers: readonly ServerConnection[]
  onEdit: (server: ServerConnection) => void
  onDelete: (server: ServerConnection) => void
}

export function ManagedServers({ servers, onEdit, onDelete }: Props) {
  const { t } = useTranslation()
  return (
    <RowsCard>
      {servers.map((server) => (
        <ActionRow
          key={server.id}
          icon={serverOutline}
          title={server.name}
          subtitle={addressOf(server)}
          trailing={
            <>
              <IconButton
                icon={createOutline}
                iconSize={18}
                label={t('serverTerminal.editConnection')}
                onPress={() => onEdit(server)}
              />
              <IconButton
                icon={trashOutline}
                iconSize={18}
                className={css.delete}
                label={t('serverTerminal.delete')}
                onPress={() => onDelete(server)}
              />
            </>
          }
        />
      ))}
    </RowsCard>
  )
}
