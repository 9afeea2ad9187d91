/*
 * Asks for a password twice and hands it to protectProfile, as a first password or a replacement.
 * PasswordDialog picks the wording and holds the busy flag, because the modal and its backdrop
 * must refuse to close during a save. Content holds the typed text, checks it and does the saving.
 * Success closes the dialog before a confirming alert appears; failure leaves the form open with
 * the reason.
 */
import { lockClosed } from 'ionicons/icons'
import { useRef, useState, type FormEvent, type KeyboardEvent } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { Button, ErrorLine, hapticConfirm, Icon, Modal, useAppAlert } from '../../../ui/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { LONGEST_PASSWORD, passwordShortage } from '../../rules/index.ts'
import css from './PasswordDialog.module.css'

/**
 * Ends of translation keys, completed with the profileRecovery prefix where they are used. The
 * const assertion keeps them as literal types, so the joined keys can be checked against the known
 * ones.
 */
const words = {
  add: { title: 'protectTitle', hint: 'protectHint', submit: 'protectSubmit', busy: 'protectBusy' },
  change: {
    title: 'changePasswordTitle',
    hint: 'changePasswordHint',
    submit: 'changePasswordSubmit',
    busy: 'changePasswordBusy',
  },
} as const

/** Gives the profile a password, or a new one. */
export function PasswordDialog({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { t } = useTranslation()
  const { user } = useAuth()
  // Without a user the wording is that of a first password.
  const text = words[user?.isProtected ? 'change' : 'add']
  const [isBusy, setIsBusy] = useState(false)
  return (
    <Modal
      visible={visible}
      label={t(`profileRecovery.${text.title}`)}
      onRequestClose={() => !isBusy && onClose()}
    >
      <div className={css.ground}>
        <div className={css.backdrop} aria-hidden onClick={() => !isBusy && onClose()} />
        <Content text={text} isBusy={isBusy} setIsBusy={setIsBusy} onClose={onClose} />
      </div>
    </Modal>
  )
}

type ContentProps = {
  text: (typeof words)[keyof typeof words]
  isBusy: boolean
  setIsBusy: (isBusy: boolean) => void
  onClose: () => void
}

function Content({ text, isBusy, setIsBusy, onClose }: ContentProps) {
  const { t } = useTranslation()
  const { protectProfile } = useAuth()
  const { showAlert } = useAppAlert()
  const [password, setPassword] = useState('')
  const [repeated, setRepeated] = useState('')
  const [error, setError] = useState<string>()
  const first = useRef<HTMLInputElement>(null)
  const second = useRef<HTMLInputElement>(null)
  const differs = password !== repeated
  // Equality alone is not enough, as two empty fields are equal too; hence the test for a
  // non-empty password. Any shortage that passwordShortage reports also blocks the submit.
  const canSubmit = !isBusy && !differs && !!password && !passwordShortage(password)
  const mismatch = t('profileRecovery.passwordMismatch')
  // A stored error goes first. Otherwise the mismatch shows as soon as the second field has text:
  // "abc" against "ab" is reported, "abc" against an empty field is not yet.
  const problem = error ?? (repeated && differs ? mismatch : undefined)

  // Makes a change handler for either field. Typing also drops the stored error, which may no
  // longer fit the new text.
  const type = (set: (text: string) => void) => (event: { target: { value: string } }) => {
    set(event.target.value)
    setError(undefined)
  }
  // Shared by both inputs, which lock together during a save. They are marked invalid only for a
  // stored error, not for a mismatch seen while typing.
  const field = {
    type: 'password',
    autoComplete: 'new-password',
    maxLength: LONGEST_PASSWORD,
    readOnly: isBusy,
    'aria-invalid': error ? true : undefined,
  }

  async function save(event: FormEvent) {
    event.preventDefault()
    if (!canSubmit) return
    setIsBusy(true)
    setError(undefined)
    try {
      await protectProfile(password)
      hapticConfirm()
      onClose()
      showAlert(t('profileRecovery.passwordSavedTitle'), undefined, undefined, { tone: 'success' })
    } catch (failure) {
      setError(errorText(failure, t('profileRecovery.protectFailedTitle')))
    }
    // Must run after success as well: the flag lives in PasswordDialog, which SettingsTabScreen
    // keeps mounted, so the next opening would otherwise start locked.
    setIsBusy(false)
  }

  /** A browser sends nothing while the button is off. */
  function press({ key, target }: KeyboardEvent<HTMLFormElement>) {
    // When the form can be submitted, Enter is left to the browser; during a save it does nothing
    // here.
    if (key !== 'Enter' || canSubmit || isBusy) return
    // From the first field Enter moves on to the second. There it stores the mismatch as an error,
    // which also covers an empty second field, where the live check stays silent.
    if (target === first.current) second.current!.focus()
    else if (target === second.current && differs) setError(mismatch)
  }

  return (
    <form className={css.card} onKeyDown={press} onSubmit={(event) => void save(event)}>
      <span className={css.tile}>
        <Icon icon={lockClosed} size={28} />
      </span>
      <h2 className={css.title}>{t(`profileRecovery.${text.title}`)}</h2>
      <p className={css.message}>{t(`profileRecovery.${text.hint}`)}</p>
      <div className={css.fields}>
        <input
          {...field}
          ref={first}
          data-autofocus
          value={password}
          onChange={type(setPassword)}
          aria-label={t('profileRecovery.password')}
          placeholder={t('profileRecovery.password')}
        />
        <input
          {...field}
          ref={second}
          value={repeated}
          onChange={type(setRepeated)}
          aria-label={t('profileRecovery.repeatPassword')}
          placeholder={t('profileRecovery.repeatPassword')}
        />
        <div className={css.note}>
          {problem && <ErrorLine>{problem}</ErrorLine>}
          {isBusy && <p role="status">{t(`profileRecovery.${text.busy}`)}</p>}
        </div>
      </div>
      <div className={css.buttons}>
        <Button look="muted" disabled={isBusy} className={css.cancel} onPress={onClose}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" busy={isBusy} disabled={!canSubmit}>
          {t(`profileRecovery.${text.submit}`)}
        </Button>
      </div>
    </form>
  )
}
