/*
 * Draws one form for three steps: choosing a login, giving it a password, and signing in. The
 * state and the moves between the steps live in a form store made once per card; the fields report
 * typing to it, and each redraw picks texts, fields and the place of the error by `mode`. Focus is
 * looked after by hand, because fields and buttons come and go between the steps. Where there is a
 * desktop bridge, the card can also end with the section for linking by code.
 */
import { callOutline } from 'ionicons/icons'
import { useEffect, useRef, useState, type KeyboardEvent, type ReactNode } from 'react'
import { useStore } from 'zustand'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { desktopBridge } from '../../../page/storage/index.ts'
import { Button, Icon, TextField } from '../../../ui/index.ts'
import { useAccounts } from '../../AuthProvider.tsx'
import { PasswordField } from '../parts/PasswordField.tsx'
import { CodeSection } from './code/CodeSection.tsx'
import css from './EntryCard.module.css'
import { canSubmit, createEntryForm, type EntryMode } from './entryForm.ts'

/**
 * `example` is the login field's placeholder, except when signing in with tabs present, where the
 * field has a text of its own.
 */
const words: Record<EntryMode, { title: TextKey; hint: TextKey; submit: TextKey; example: TextKey }> = {
  create: {
    title: 'entry.loginTitle',
    hint: 'entry.loginPurpose',
    submit: 'entry.createAccount',
    example: 'entry.loginExample',
  },
  password: {
    title: 'entry.createPassword',
    hint: 'entry.passwordLength',
    submit: 'entry.createAccount',
    example: 'entry.loginPlaceholder',
  },
  login: {
    title: 'entry.passwordTitle',
    hint: 'entry.loginHint',
    submit: 'entry.signIn',
    example: 'entry.loginPlaceholder',
  },
}

/** `tabs` lead to the other way in, where a build has one: then this one is for those who have a login. */
export function EntryCard({ tabs }: { tabs?: ReactNode }) {
  const { t } = useTranslation()
  const accounts = useAccounts()
  // Built once, so a later change of `tabs` does not choose another first step; a parent that
  // wants a fresh form has to remount the card.
  const [form] = useState(() =>
    createEntryForm({
      accounts,
      // A function, so that the form reads the value at the moment it needs it and not the one
      // from when the card was made.
      unfinishedLogin: () => accounts.store.getState().unfinishedLogin,
      first: tabs ? 'login' : 'create',
    }),
  )
  const state = useStore(form.store)
  const { mode, login, password, isBusy, error, suggestion, previousLogin } = state
  const isSigningIn = mode === 'login'
  const text = words[mode]
  // Changes the label and the placeholder alone; what is typed goes to `form.typeLogin` either
  // way.
  const takesPhone = !!tabs && isSigningIn

  // A pressed button that is switched off or gone takes the focus with it: go on with what is to be typed next.
  const card = useRef<HTMLFormElement>(null)
  // Has no dependency list, since any redraw may have removed or disabled what had the focus. It
  // acts only when the focus has fallen back to the body, so it does not pull it out of a field in
  // use. With the login filled and the password empty it picks the password; with both filled, the
  // last field.
  useEffect(() => {
    if (document.activeElement !== document.body) return
    const fields = [...card.current!.querySelectorAll('input')]
    const next = fields.find((field) => !field.value) ?? fields.at(-1)
    next?.focus()
  })

  /** From the login on to the password; a browser sends nothing while the button is off. */
  function press({ key, target }: KeyboardEvent<HTMLFormElement>) {
    // Once the form can be submitted, Enter is left to the browser. Until then it goes from the
    // login at index 0 to the password at index 1, and does nothing in the last field. A target
    // that is no input gives -1; without the check below, Enter on a button would jump to the
    // first field.
    if (key !== 'Enter' || canSubmit(state)) return
    const fields = [...card.current!.querySelectorAll('input')]
    const at = fields.findIndex((field) => field === target)
    if (at >= 0) fields[at + 1]?.focus()
  }

  // An error is written under the login while that is being chosen, and under the password in the
  // other two steps, where the login is just marked invalid. The code section's key stays the same
  // from the login to the password step, so a registration keeps what was typed there; changing to
  // or from signing in starts the section afresh. While the form is busy, the section is paused.
  return (
    <div className={css.card}>
      {tabs}
      <form
        ref={card}
        className={css.form}
        onKeyDown={press}
        onSubmit={(event) => {
          // Both the button and Enter arrive here; without this the browser would send the form
          // itself and load the page anew.
          event.preventDefault()
          void form.submit()
        }}
      >
        <header>
          <h2>{t(text.title)}</h2>
          <p>{t(text.hint)}</p>
        </header>

        <TextField
          label={t(takesPhone ? 'phoneAuth.loginIdentifier' : 'entry.login')}
          value={login}
          onChangeText={form.typeLogin}
          placeholder={t(takesPhone ? 'phoneAuth.loginIdentifier' : text.example)}
          hint={mode === 'create' && t('entry.loginHelper')}
          error={mode === 'create' ? error : undefined}
          className={error && css.invalid}
          readOnly={isBusy}
          autoFocus={!login}
          autoComplete="username"
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
        />
        {mode !== 'create' && (
          <PasswordField
            key={mode}
            value={password}
            onChangeText={form.typePassword}
            isNew={mode === 'password'}
            error={error}
            readOnly={isBusy}
            autoFocus={!!login}
          />
        )}

        {suggestion && mode === 'create' && (
          <div className={css.suggestion}>
            <p>{t('entry.loginSuggestion', { login: suggestion })}</p>
            <Button look="plain" disabled={isBusy} onPress={form.takeSuggestion}>
              {t('entry.chooseLogin', { login: suggestion })}
            </Button>
          </div>
        )}

        <Button type="submit" busy={isBusy} disabled={!canSubmit(state)}>
          {t(text.submit)}
        </Button>
        {mode === 'create' && !tabs && (
          <p className={css.badge}>
            <Icon icon={callOutline} size={15} />
            {t('entry.noPhoneNeeded')}
          </p>
        )}

        <footer>
          {isSigningIn ? (
            <Button look="plain" disabled={isBusy} onPress={() => form.switchTo('create')}>
              {t('entry.toRegistration')}
            </Button>
          ) : (
            <>
              <p>
                {previousLogin
                  ? t('entry.previouslySignedIn', { login: previousLogin })
                  : t('entry.alreadyUsed')}
              </p>
              <Button look="plain" disabled={isBusy} onPress={() => form.switchTo('login', previousLogin)}>
                {previousLogin ? t('entry.signInAs', { login: previousLogin }) : t('entry.signInAccount')}
              </Button>
            </>
          )}
        </footer>
      </form>
      {desktopBridge() && (isSigningIn || !tabs) && (
        <CodeSection key={isSigningIn ? 'login' : 'create'} isPaused={isBusy} />
      )}
    </div>
  )
}
