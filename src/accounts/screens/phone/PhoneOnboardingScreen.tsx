/*
 * Finishes a profile after a phone sign-in, in two steps chosen by the user's own state. While
 * `needsPhoneOnboarding` is set, a form asks for a name and, if the profile isn't protected,
 * offers a password; after that the contacts appear with a button to the chats. No step number is
 * kept: saving refreshes the profile, and the new user decides what shows.
 */
import { personOutline } from 'ionicons/icons'
import { useState, type FormEvent, type ReactNode } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { Redirect, useRouter } from '../../../page/navigation/index.ts'
import { Wordmark } from '../../../ui/brand/Wordmark.tsx'
import { errorText } from '../../../ui/errorText.ts'
import { Button, ErrorLine, Icon, Spinner, TextField } from '../../../ui/index.ts'
import { useAccounts, useAuth } from '../../AuthProvider.tsx'
import { LONGEST_PASSWORD, passwordShortage } from '../../rules/index.ts'
import type { AuthUser } from '../../types.ts'
import { PasswordField } from '../parts/PasswordField.tsx'
import { WelcomePage } from '../parts/WelcomePage.tsx'
import css from './PhoneOnboardingScreen.module.css'

/** Completes a profile that began with a phone number. `contacts` shows who is here already. */
export function PhoneOnboardingScreen({ contacts }: { contacts: ReactNode }) {
  const { user, loading } = useAuth()
  // Must come before the check for a user, or someone still loading would be sent to the start.
  if (loading) {
    return (
      <WelcomePage>
        <Spinner size={36} />
      </WelcomePage>
    )
  }
  if (!user) return <Redirect to="/" />
  return (
    <WelcomePage>
      {user.needsPhoneOnboarding ? (
        <NameStep user={user} />
      ) : (
        <ContactsStep user={user}>{contacts}</ContactsStep>
      )}
    </WelcomePage>
  )
}

function NameStep({ user }: { user: AuthUser }) {
  const { t } = useTranslation()
  const { phone, protectProfile, refreshProfile } = useAccounts()
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const [repeated, setRepeated] = useState('')
  const [isSaving, setIsSaving] = useState(false)
  const [error, setError] = useState<string>()
  const takesPassword = !user.isProtected
  // One filled field is enough to count as wanting a password. Filling just the repeat field is
  // thus reported as a mismatch instead of being passed over.
  const hasPassword = takesPassword && !!(password || repeated)

  async function save() {
    if (hasPassword) {
      if (password !== repeated) throw new Error(t('phoneAuth.passwordMismatch'))
      // Normalizing can make a password longer: the single character "ﬁ" becomes the two letters
      // "fi". The input's own limit counts what was typed, so the length is measured again here.
      const { length } = password.normalize('NFKC')
      if (passwordShortage(password) || length > LONGEST_PASSWORD)
        throw new Error(t('phoneAuth.passwordLength'))
      // The password goes first, so a failure here leaves the onboarding open and the form in
      // place.
      await protectProfile(password)
      // Emptying both fields makes `hasPassword` false, which is how a second try skips this block
      // even if `user` still says unprotected.
      setPassword('')
      setRepeated('')
    }
    // From here on the profile has its password: if the name fails, only the name is sent again.
    await phone!.completeOnboarding(name, user.id)
    // Fetches the changed user, on which the screen's choice between the two steps depends.
    await refreshProfile()
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    // A name of spaces alone counts as none, and a submit during a save is dropped.
    if (isSaving || !name.trim()) return
    setIsSaving(true)
    setError(undefined)
    // Failures of any step in `save` become text here, so the line after it runs in either case
    // and the form can be used again.
    await save().catch((failure: unknown) => setError(errorText(failure, t('phoneAuth.errors.unavailable'))))
    setIsSaving(false)
  }

  return (
    <form className={css.card} onSubmit={(event) => void submit(event)}>
      <p className={css.who}>
        <Wordmark />
        <span>{user.phone}</span>
      </p>
      <header>
        <span className={css.tile}>
          <Icon icon={personOutline} />
        </span>
        <h1>{t('phoneAuth.nameTitle')}</h1>
      </header>
      <TextField
        autoFocus
        label={t('phoneAuth.name')}
        value={name}
        onChangeText={setName}
        autoComplete="name"
        autoCapitalize="words"
        spellCheck={false}
        maxLength={80}
        readOnly={isSaving}
      />
      {takesPassword && (
        <section className={css.password}>
          <div>
            <h2>{t('phoneAuth.passwordTitle')}</h2>
            <p className={css.hint}>{t('phoneAuth.passwordHint')}</p>
          </div>
          <PasswordField
            isNew
            label={t('phoneAuth.passwordLabel')}
            value={password}
            onChangeText={setPassword}
            readOnly={isSaving}
          />
          <TextField
            label={t('phoneAuth.passwordRepeat')}
            value={repeated}
            onChangeText={setRepeated}
            type="password"
            autoComplete="new-password"
            maxLength={LONGEST_PASSWORD}
            readOnly={isSaving}
          />
          {!hasPassword && <p className={css.hint}>{t('phoneAuth.noPasswordHint')}</p>}
        </section>
      )}
      <Button type="submit" busy={isSaving} disabled={!name.trim()}>
        {t(takesPassword && !hasPassword ? 'phoneAuth.continueWithoutPassword' : 'phoneAuth.save')}
      </Button>
      {error && <ErrorLine>{error}</ErrorLine>}
    </form>
  )
}

/**
 * The last step: shows the contacts handed in from outside, and a hint about a backup if the
 * profile still has no protection.
 */
function ContactsStep({ user, children }: { user: AuthUser; children: ReactNode }) {
  const { t } = useTranslation()
  // Leaving uses `replace`, so going back from the chats doesn't return to this finished step.
  const router = useRouter()
  return (
    <div className={css.wide}>
      {children}
      {!user.isProtected && <p className={css.hint}>{t('phoneAuth.backupHint')}</p>}
      <Button onPress={() => router.replace('/(tabs)/chats')}>{t('phoneAuth.done')}</Button>
    </div>
  )
}
