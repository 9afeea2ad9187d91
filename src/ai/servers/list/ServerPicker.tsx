import { checkmark, chevronDown, chevronUp, serverOutline, trashOutline } from 'ionicons/icons'
import { type ReactNode, useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { Icon, IconButton } from '../../../ui/index.ts'
import type { ServerConnection } from '../../data/index.ts'
import { ActionRow, RowsCard, Stack, SurfaceCard } from '../../kit/index.ts'
import { addressOf } from './addresses.ts'
import css from './servers.module.css'

type Props = {
  /** Those that were looked for. */
  servers: readonly ServerConnection[]
  selected: ServerConnection
  search: ReactNode
  onSelect: (server: ServerConnection) => void
  onDelete: (server: ServerConnection) => void
}

/** The server that commands go to, and the way to another one. */
export function ServerPicker({ servers, selected, search, onSelect, onDelete }: Props) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)

  return (
    <Stack>
      <SurfaceCard accent style={{ padding: 0, overflow: 'hidden' }}>
        <ActionRow
          icon={serverOutline}
          title={selected.name}
          subtitle={addressOf(selected)}
          badge={t('serverTerminal.selected')}
          trailing={
            <button
              type="button"
              className={css.switch}
              aria-expanded={isOpen}
              onClick={() => setIsOpen(!isOpen)}
            >
              {t('serverTerminal.switchServer')}
              <Icon icon={isOpen ? chevronUp : chevronDown} size={16} />
            </button>
          }
          onPress={() => setIsOpen(!isOpen)}
        />
      </SurfaceCard>
      {isOpen && search}
      {isOpen && (
        <RowsCard>
          {servers.map((server) => (
            <ActionRow
              key={server.id}
              icon={server.id === selected.id ? checkmark : serverOutline}
              tone={server.id === selected.id ? 'success' : 'primary'}
              title={server.name}
              subtitle={addressOf(server)}
              onPress={() => {
                onSelect(server)
                setIsOpen(false)
              }}
              trailing={
                <IconButton
                  icon={trashOutline}
                  iconSize={18}
                  className={css.delete}
                  label={t('serverTerminal.delete')}
                  onPress={() => onDelete(server)}
                />
              }
            />
          ))}
        </RowsCard>
      )}
    </Stack>
  )
}
