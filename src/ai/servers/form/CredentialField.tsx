/*
 * Renders the one input for what opens a server, as a masked line for a password or as several
 * lines for a private key. The text belongs to the parent's form and changes through onChangeText;
 * just whether the password is visible is kept here.
 */
import { eyeOffOutline, eyeOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { IconButton, TextField } from '../../../ui/index.ts'
import css from './CredentialField.module.css'
import type { ServerForm } from './serverForm.ts'

type Props = { form: ServerForm; readOnly: boolean; onChangeText: (text: string) => void }

/** A password, which can be looked at, or a whole key. */
export function CredentialField({ form: { authType, credential }, readOnly, onChangeText }: Props) {
  const { t } = useTranslation()
  // Hidden at first. ServerFormCard uses authType as this field's key, so switching the method and
  // back mounts it anew and the password is masked again.
  const [isShown, setIsShown] = useState(false)
  // A key gets no type and no eye button, as a multi-line field can't be masked by
  // type="password".
  const isKey = authType === 'private_key'

  return (
    <div className={isKey ? css.key : css.password}>
      <TextField
        multiline={isKey}
        {...(!isKey && { type: isShown ? 'text' : 'password' })}
        autoComplete={isKey ? 'off' : 'new-password'}
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        label={t(isKey ? 'serverTerminal.privateKey' : 'serverTerminal.password')}
        placeholder={t(isKey ? 'serverTerminal.keyPlaceholder' : 'serverTerminal.passwordPlaceholder')}
        value={credential}
        readOnly={readOnly}
        onChangeText={onChangeText}
      />
      {!isKey && (
        <IconButton
          icon={isShown ? eyeOffOutline : eyeOutline}
          label={t('entry.showPassword')}
          aria-pressed={isShown}
          className={css.eye}
          onPress={() => setIsShown(!isShown)}
        />
      )}
    </div>
  )
}
