/*
 * Draws the fields for a new browser session and lets it be submitted once they are whole. It
 * holds no state: each edit goes up as a new value and comes back through the props.
 */
import { shieldCheckmarkOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { PlatformField, PrimaryButton, SurfaceCard } from '../../kit/index.ts'
import css from './NewSessionForm.module.css'

/**
 * Serves as both the starting draft and the type of the form. The address starts with its scheme,
 * which alone isn't enough to submit.
 */
export const emptySession = { name: '', address: 'https://' }

type Props = {
  value: typeof emptySession
  busy: boolean
  onChange: (value: typeof emptySession) => void
  onSubmit: () => void
  onCancel: () => void
}

export function NewSessionForm({ value, busy, onChange, onSubmit, onCancel }: Props) {
  const { t } = useTranslation()
  const isWhole = !!value.name.trim() && /^https:\/\/\S+$/i.test(value.address.trim())

  return (
    <SurfaceCard>
      <form
        className={css.form}
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load the page anew.
          event.preventDefault()
          // Enter arrives here through the hidden submit button and not through the visible one,
          // so its conditions are tested again.
          if (isWhole && !busy) onSubmit()
        }}
      >
        <PlatformField
          autoFocus
          label={t('aiPlatform.browser.name')}
          placeholder={t('aiPlatform.browser.namePlaceholder')}
          value={value.name}
          readOnly={busy}
          onChangeText={(name) => onChange({ ...value, name })}
        />
        <PlatformField
          inputMode="url"
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          label={t('aiPlatform.browser.address')}
          placeholder="https://example.com"
          value={value.address}
          readOnly={busy}
          onChangeText={(address) => onChange({ ...value, address })}
        />
        <PrimaryButton
          icon={shieldCheckmarkOutline}
          label={t('aiPlatform.browser.create')}
          disabled={!isWhole}
          busy={busy}
          onPress={onSubmit}
        />
        <PrimaryButton secondary label={t('aiPlatform.cancel')} disabled={busy} onPress={onCancel} />
        <button type="submit" hidden />
      </form>
    </SurfaceCard>
  )
}
