/*
 * Draws the chips from which a person picks how a service is reached, for forms that have a
 * provider. Pressing a chip hands the parent a whole new form made by chooseProvider. Nothing is
 * kept here, so the active chip follows the form that comes back in.
 */
import { logoGoogle, mailOutline } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { AppChip, Chips } from '../../../kit/index.ts'
import { chooseProvider, type ConnectionForm } from './connectionForm.ts'
import css from './ConnectionSetupScreen.module.css'

type Props = { form: ConnectionForm; disabled: boolean; onChange: (form: ConnectionForm) => void }

/** For services that are reached in one of several ways. */
export function ProviderChoice({ form, disabled, onChange }: Props) {
  const { t } = useTranslation()
  // A service such as stripe is reached in one way and has no provider, so there is nothing to
  // choose.
  if (!form.provider) return null

  const isMail = form.type === 'gmail'
  const options = isMail
    ? ([
        { id: 'webmail', label: t('aiPlatform.connections.mailProviderWebmail'), icon: mailOutline },
        { id: 'gmail', label: 'Gmail', icon: logoGoogle },
      ] as const)
    : ([
        { id: 'mysql', label: t('aiPlatform.connections.databaseProviderMysql') },
        { id: 'mysql_ssh', label: t('aiPlatform.connections.databaseProviderMysqlSsh') },
        { id: 'postgres', label: t('aiPlatform.connections.databaseProviderPostgres') },
        { id: 'https', label: t('aiPlatform.connections.databaseProviderHttps') },
      ] as const)
  const title = t(`aiPlatform.connections.${isMail ? 'mailProviderTitle' : 'databaseProviderTitle'}`)

  return (
    <div role="group" aria-label={title}>
      <h2 className={css.label}>{title}</h2>
      <Chips>
        {options.map(({ id, ...option }) => (
          <AppChip
            key={id}
            {...option}
            active={id === form.provider}
            onPress={() => {
              // The active chip must stay without effect: chooseProvider replaces the values, so
              // choosing the same way again would wipe what was typed.
              if (!disabled && id !== form.provider) onChange(chooseProvider(form, id))
            }}
          />
        ))}
      </Chips>
      <p className={css.hint}>
        {t(`aiPlatform.connections.${isMail ? 'mailProviderHint' : 'databaseProviderHint'}`)}
      </p>
    </div>
  )
}
