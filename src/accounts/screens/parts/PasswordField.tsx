/*
 * Shows a password input with an eye button that switches between hidden and readable text. The
 * parent owns the value; whether it is readable is kept here and starts as hidden.
 */
import { eyeOffOutline, eyeOutline } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { IconButton, TextField } from '../../../ui/index.ts'
import { LONGEST_PASSWORD, passwordShortage } from '../../rules/index.ts'
import css from './PasswordField.module.css'

type Props = {
  label?: string
  value: string
  onChangeText: (text: string) => void
  /** For a password that is being chosen. */
  isNew?: boolean
  error?: string | undefined
  readOnly?: boolean
  autoFocus?: boolean
}

export function PasswordField({ label, value, isNew = false, ...field }: Props) {
  const { t } = useTranslation()
  const [isShown, setIsShown] = useState(false)
  // An empty field counts as lacking nothing, so the hint appears with the first character typed
  // and goes once the password is long enough.
  const remaining = value ? passwordShortage(value) : 0

  // The live region stays in place even when it has no text, since screen readers announce changes
  // inside a region they already know.
  return (
    <div className={css.password}>
      <TextField
        {...field}
        label={label ?? t('entry.password')}
        value={value}
        hint={<span aria-live="polite">{remaining > 0 && t('entry.passwordTooShort', { remaining })}</span>}
        type={isShown ? 'text' : 'password'}
        autoComplete={isNew ? 'new-password' : 'current-password'}
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        maxLength={LONGEST_PASSWORD}
      />
      <IconButton
        icon={isShown ? eyeOffOutline : eyeOutline}
        label={t('entry.showPassword')}
        aria-pressed={isShown}
        className={css.eye}
        onPress={() => setIsShown(!isShown)}
      />
    </div>
  )
}
