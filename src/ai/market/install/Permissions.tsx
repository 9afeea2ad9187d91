/*
 * Lists an agent's permissions as pairs of a name and a mode. Each key goes through wordsFor,
 * which translates the known actions and makes plain words out of the rest.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { ACTION_PERMISSION_KEYS } from '../../agents/permissions/presets.ts'
import type { AgentPermissions, PermissionMode } from '../../data/index.ts'
import { SectionTitle, SurfaceCard } from '../../kit/index.ts'
import css from './Permissions.module.css'

/**
 * Used just for keys outside ACTION_PERMISSION_KEYS; a mode that isn't here is shown as it is.
 */
const modeTexts: Partial<Record<PermissionMode, string>> = { auto: 'automatic', approval: 'confirm' }

/** The most that an agent may do, wherever it is installed. */
export function Permissions({ permissions }: { permissions: AgentPermissions }) {
  const { t } = useTranslation()
  /** What people have set themselves is called as it was there. */
  const wordsFor = (key: string, mode: PermissionMode) => {
    // Unlike includes, find returns the key with its narrow type, which the typed translation key
    // needs. An unknown key such as send_report in mode auto becomes "send report" and
    // "automatic".
    const action = ACTION_PERMISSION_KEYS.find((known) => known === key)
    return action
      ? [t(`aiPlatform.permissions.actions.${action}`), t(`aiPlatform.permissions.modes.${mode}`)]
      : [key.replaceAll('_', ' '), modeTexts[mode] ?? mode]
  }
  return (
    <>
      <SectionTitle>{t('aiPlatform.install.permissions')}</SectionTitle>
      <SurfaceCard>
        <dl className={css.permissions}>
          {Object.entries(permissions).map(([key, mode]) => {
            const [name, word] = wordsFor(key, mode!)
            return (
              <div key={key}>
                <dt>{name}</dt>
                <dd>{word}</dd>
              </div>
            )
          })}
        </dl>
      </SurfaceCard>
    </>
  )
}
