/*
 * Shows the form for a new or an existing server and reports each change as a whole new form
 * object to its parent, which holds the text. Submitting, by button or by Enter, calls onSubmit
 * without passing data or checking it here; the parent verifies the form it already has. While
 * busy, the text fields are read-only and the form can't be closed.
 */
import { close, fingerPrintOutline, shieldCheckmarkOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { Icon, IconButton, TextField } from '../../../ui/index.ts'
import { PrimaryButton, SegmentedControl, SurfaceCard } from '../../kit/index.ts'
import { CredentialField } from './CredentialField.tsx'
import { onlyDigits, type ServerForm } from './serverForm.ts'
import css from './ServerFormCard.module.css'

type Props = {
  form: ServerForm
  busy: boolean
  /**
   * Gets the complete form and not just the changed field, so the parent can store it as it is.
   */
  onChange: (form: ServerForm) => void
  onSubmit: () => void
  onClose: () => void
}

/**
 * For technical values, which a browser or phone should neither complete, capitalise nor correct.
 * It is spread first, so a prop after it wins: the passphrase field sets its own autoComplete that
 * way.
 */
const plain = { autoComplete: 'off', autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false } as const

export function ServerFormCard({ form, busy, onChange, onSubmit, onClose }: Props) {
  const { t } = useTranslation()
  // Changes the wording alone. The id itself stays in the form through each change and tells the
  // saving side which server is meant.
  const isChange = !!form.connectionId
  // Builds on the form of this render, so a second call before the next render would undo the
  // first. That is why a new authType goes out in one call together with the emptied credential
  // and passphrase; without emptying them, a typed password would turn up as the key.
  const change = (part: Partial<ServerForm>) => onChange({ ...form, ...part })

  // The hidden submit button at the end lets Enter submit although the form has several fields.
  // The port drops whatever isn't a digit, so '22a' becomes '22', and is marked as proposed as
  // long as it reads '22'.
  return (
    <SurfaceCard>
      <form
        className={css.form}
        onSubmit={(event) => {
          // Without this the browser would send the form itself and load the page anew.
          event.preventDefault()
          // Read-only fields still submit on Enter, so this check keeps a second verification from
          // starting during the first.
          if (!busy) onSubmit()
        }}
      >
        <header className={css.head}>
          <div>
            <h2>{t(isChange ? 'serverTerminal.editConnection' : 'serverTerminal.newConnection')}</h2>
            <p>{t(isChange ? 'serverTerminal.editSecretHint' : 'serverTerminal.secretHint')}</p>
          </div>
          <IconButton icon={close} label={t('common.close')} disabled={busy} onPress={onClose} />
        </header>
        <TextField
          autoFocus
          autoComplete="off"
          label={t('serverTerminal.name')}
          placeholder={t('serverTerminal.namePlaceholder')}
          value={form.name}
          readOnly={busy}
          onChangeText={(name) => change({ name })}
        />
        <div className={css.address}>
          <TextField
            {...plain}
            label={t('serverTerminal.host')}
            placeholder="server.example.com"
            value={form.host}
            readOnly={busy}
            onChangeText={(host) => change({ host })}
          />
          <TextField
            {...plain}
            inputMode="numeric"
            label={t('serverTerminal.port')}
            placeholder="22"
            data-proposed={form.port === '22' || undefined}
            value={form.port}
            readOnly={busy}
            onChangeText={(port) => change({ port: onlyDigits(port) })}
          />
        </div>
        <TextField
          {...plain}
          label={t('serverTerminal.username')}
          placeholder="root"
          value={form.username}
          readOnly={busy}
          onChangeText={(username) => change({ username })}
        />
        <div className={css.method}>
          <h3>{t('serverTerminal.authMethod')}</h3>
          <SegmentedControl
            options={[
              { id: 'password', label: t('serverTerminal.password') },
              { id: 'private_key', label: t('serverTerminal.privateKey') },
            ]}
            value={form.authType}
            onChange={(authType) => change({ authType, credential: '', passphrase: '' })}
          />
        </div>
        <CredentialField
          key={form.authType}
          form={form}
          readOnly={busy}
          onChangeText={(credential) => change({ credential })}
        />
        {form.authType === 'private_key' && (
          <TextField
            {...plain}
            type="password"
            autoComplete="new-password"
            label={t('serverTerminal.passphrase')}
            placeholder={t('serverTerminal.optional')}
            value={form.passphrase}
            readOnly={busy}
            onChangeText={(passphrase) => change({ passphrase })}
          />
        )}
        <p className={css.note}>
          <Icon icon={shieldCheckmarkOutline} size={18} />
          {t('serverTerminal.encryptionHint')}
        </p>
        <PrimaryButton
          icon={fingerPrintOutline}
          label={t('serverTerminal.verify')}
          busy={busy}
          onPress={onSubmit}
        />
        <button type="submit" hidden />
      </form>
    </SurfaceCard>
  )
}
