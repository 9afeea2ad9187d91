/*
 * Draws one card for each action with a chip for each mode, the current one active. It holds no
 * state: a press hands the whole new set of permissions to the parent, which passes it back in.
 */
import { useTranslation } from '../../../i18n/index.ts'
import type { AgentPermissions } from '../../data/index.ts'
import { AppChip, Chips, Stack, SurfaceCard } from '../../kit/index.ts'
import css from './PermissionMatrix.module.css'
import { PERMISSION_MODES } from './presets.ts'

type Props = {
  rows: readonly { key: string; title: string }[]
  permissions: AgentPermissions
  /**
   * Receives a new object with one key replaced and the rest copied. The old one is never altered,
   * which the form relies on to tell saved permissions from edited ones.
   */
  onChange: (permissions: AgentPermissions) => void
}

/**
 * An action without a value in the permissions has no active chip, so the caller should fill the
 * gaps first.
 */
export function PermissionMatrix({ rows, permissions, onChange }: Props) {
  const { t } = useTranslation()
  return (
    <Stack>
      {rows.map(({ key, title }) => (
        <SurfaceCard key={key}>
          <div role="group" aria-label={title}>
            <h3 className={css.title}>{title}</h3>
            <Chips>
              {PERMISSION_MODES.map((mode) => (
                <AppChip
                  key={mode}
                  label={t(`aiPlatform.permissions.modes.${mode}`)}
                  active={permissions[key] === mode}
                  onPress={() => onChange({ ...permissions, [key]: mode })}
                />
              ))}
            </Chips>
          </div>
        </SurfaceCard>
      ))}
    </Stack>
  )
}
