import { useTranslation } from '../../../i18n/index.ts'
import { ACTION_PERMISSION_KEYS } from '../../agents/permissions/presets.ts'
import type { AgentPermissions } from '../../data/index.ts'
import { SectionTitle, SurfaceCard } from '../../kit/index.ts'
import css from './Permissions.module.css'

const modeText = (mode = '') => ({ auto: 'automatic', approval: 'confirm' })[mode] ?? mode

/** The most that an agent may do, wherever it is installed. */
export function Permissions({ permissions }: { permissions: AgentPermissions }) {
  const { t } = useTranslation()
  const nameOf = (key: string) => {
    const action = ACTION_PERMISSION_KEYS.find((known) => known === key)
    return action ? t(`aiPlatform.permissions.actions.${action}`) : key.replaceAll('_', ' ')
  }
  return (
    <>
      <SectionTitle>{t('aiPlatform.install.permissions')}</SectionTitle>
      <SurfaceCard>
        <dl className={css.permissions}>
          {Object.entries(permissions).map(([action, mode]) => (
            <div key={action}>
              <dt>{nameOf(action)}</dt>
              <dd>{modeText(mode)}</dd>
            </div>
          ))}
        </dl>
      </SurfaceCard>
    </>
  )
}
