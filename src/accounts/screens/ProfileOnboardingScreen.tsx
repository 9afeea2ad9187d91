/*
 * Leads a signed-in person through what their profile still lacks, one step at a time. Which step
 * is shown follows from the user that `useAuth` gives, so no step names its successor: once the
 * user changes, the next render picks another step or leaves for the chats. Both steps share
 * `useStep`, which runs the work and keeps its failure, and `Card`, which draws the form around
 * their fields.
 */
import { lockClosedOutline, personOutline } from 'ionicons/icons'
import { useRef, useState, type FormEvent, type ReactNode } from 'react'

import { useTranslation, type TextKey } from '../../i18n/index.ts'
import { Redirect } from '../../page/navigation/index.ts'
import { Wordmark } from '../../ui/brand/Wordmark.tsx'
import { Button, ErrorLine, Icon, Spinner, TextField, type IconDrawing } from '../../ui/index.ts'
import { useAuth } from '../AuthProvider.tsx'
import { AuthFlowError } from '../failures.ts'
import { passwordShortage } from '../rules/index.ts'
import { PasswordField } from './parts/PasswordField.tsx'
import { WelcomePage } from './parts/WelcomePage.tsx'
import css from './ProfileOnboardingScreen.module.css'

/** Finishes a new profile: with a password when a registration was cut short, and with a name. */
export function ProfileOnboardingScreen() {
  const { user, loading } = useAuth()
  // Comes before the check for a user: while loading, a missing one doesn't yet mean that nobody
  // is signed in, and the redirect would be too early.
  if (loading) {
    return (
      <WelcomePage>
        <Spinner size={36} />
      </WelcomePage>
    )
  }
  if (!user) return <Redirect to="/" />
  // Asked before the protection, so a profile that needs no name goes on to the chats without
  // seeing either step.
  if (!user.needsProfileName) {
    return (
      <WelcomePage>
        <Redirect to="/chats" />
      </WelcomePage>
    )
  }
  return <WelcomePage>{user.isProtected ? <NameStep /> : <PasswordStep />}</WelcomePage>
}

function PasswordStep() {
  const { t } = useTranslation()
  const { protectProfile } = useAuth()
  const [password, setPassword] = useState('')
  const step = useStep(
    () => protectProfile(password),
    (error) => (error instanceof AuthFlowError ? error.key : 'entry.registrationRetry'),
  )

  return (
    <Card
      step={step}
      icon={lockClosedOutline}
      title={t('entry.createPassword')}
      hint={t('entry.registrationRetry')}
      canSubmit={!!password && !passwordShortage(password)}
    >
      <PasswordField
        isNew
        value={password}
        onChangeText={setPassword}
        error={step.error}
        readOnly={step.isBusy}
        autoFocus
      />
    </Card>
  )
}

function NameStep() {
  const { t } = useTranslation()
  const { updateProfileName } = useAuth()
  const [firstName, setFirstName] = useState('')
  const [lastName, setLastName] = useState('')
  // Only a name that the rules refuse gets the advice on names; any other failure is told as one
  // of saving.
  const step = useStep(
    () => updateProfileName(firstName, lastName),
    (error) =>
      error instanceof Error && error.message === 'invalid_name'
        ? 'entry.realNameHelper'
        : 'entry.nameSaveError',
  )
  // Limits each field by itself, while the rules hold the joined name to 80 as well: 50 and 50
  // letters fit the fields, but make 101 with the space.
  const field = { maxLength: 80, readOnly: step.isBusy, autoCapitalize: 'words', spellCheck: false }

  return (
    <Card
      step={step}
      icon={personOutline}
      title={t('entry.realNameTitle')}
      hint={t('entry.realNameHint')}
      canSubmit={!!firstName.trim()}
    >
      <TextField
        {...field}
        label={t('entry.name')}
        value={firstName}
        onChangeText={setFirstName}
        autoComplete="given-name"
        autoFocus
      />
      <TextField
        {...field}
        label={t('entry.lastName')}
        value={lastName}
        onChangeText={setLastName}
        autoComplete="family-name"
      />
      {step.error && <ErrorLine>{step.error}</ErrorLine>}
    </Card>
  )
}

type Step = ReturnType<typeof useStep>

/**
 * Runs one step's work, at most once at a time. `explain` turns what was thrown into a text key,
 * and the key is kept instead of the text, so that the message is translated at each render.
 */
function useStep(run: () => Promise<unknown>, explain: (error: unknown) => TextKey) {
  const { t } = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const [failure, setFailure] = useState<TextKey>()
  // A ref changes at once, `isBusy` only with the next render: a second submit before that would
  // still find it false.
  const running = useRef(false)

  async function submit() {
    if (running.current) return
    running.current = true
    setIsBusy(true)
    setFailure(undefined)
    try {
      await run()
    } catch (error) {
      setFailure(explain(error))
    }
    // Reached after a failure too, since the catch lets nothing through; otherwise the form would
    // stay locked.
    running.current = false
    setIsBusy(false)
  }
  return { submit, isBusy, error: failure && t(failure) }
}

function Card({
  step,
  icon,
  title,
  hint,
  canSubmit,
  children,
}: {
  step: Step
  icon: IconDrawing
  title: string
  hint: string
  canSubmit: boolean
  children: ReactNode
}) {
  const { t } = useTranslation()
  const { user } = useAuth()

  function submit(event: FormEvent) {
    // Without this the browser would send the form itself and load the page anew.
    event.preventDefault()
    // The promise can be dropped, because `submit` turns a failure of the work into `step.error`.
    if (canSubmit) void step.submit()
  }

  return (
    <form className={css.card} onSubmit={submit}>
      <p className={css.who}>
        <Wordmark />
        <span>@{user?.handle}</span>
      </p>
      <header>
        <span className={css.tile}>
          <Icon icon={icon} />
        </span>
        <div>
          <h1>{title}</h1>
          <p>{hint}</p>
        </div>
      </header>
      {children}
      <Button type="submit" busy={step.isBusy} disabled={!canSubmit}>
        {t('entry.continue')}
      </Button>
    </form>
  )
}
