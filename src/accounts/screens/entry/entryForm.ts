/*
 * Holds the state and steps of a form that makes an account or signs in to one. In `create` mode a
 * submit checks the login and, if it is free, moves on to `password`, where the next submit makes
 * the account; in `login` mode a submit signs in. Failures end up as text in the shared store,
 * which the screen reads, and the busy flag guards against a second submit.
 */
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../../i18n/index.ts'
import { AuthFlowError } from '../../failures.ts'
import { isNewLoginValid, loginVariants, passwordShortage } from '../../rules/index.ts'
import type { AuthState } from '../../types.ts'
import type { AuthActions } from '../../verbs.ts'

/** Choose a login, then a password for it; or sign in to an account that exists. */
export type EntryMode = 'create' | 'password' | 'login'

type EntryFormState = {
  mode: EntryMode
  login: string
  password: string
  isBusy: boolean
  error?: string | undefined
  /** A free variant of a login that is taken. */
  suggestion?: string | undefined
  /** A taken login that has a password: perhaps the person's own. */
  previousLogin?: string | undefined
}

/** Signing in also takes older logins and phone numbers. */
const longestLogin: Record<EntryMode, number> = { create: 24, password: 24, login: 40 }

type Accounts = Pick<AuthActions, 'checkProfileEntry' | 'createPasswordAccount' | 'signInWithPassword'>

/**
 * Choosing a login needs no password yet, so in `create` mode three characters after trimming are
 * enough: "ann" may go, "an " may not.
 */
export const canSubmit = ({ mode, login, password, isBusy }: EntryFormState) =>
  !isBusy && login.trim().length >= 3 && (mode === 'create' || !passwordShortage(password))

export function createEntryForm({
  accounts,
  unfinishedLogin,
  first = 'create',
}: {
  accounts: Accounts
  /** Where it begins for whoever has left nothing unfinished. */
  first?: EntryMode
  /** Asked anew after each attempt: a registration may have come far enough to go on with its password. */
  unfinishedLogin: () => AuthState['unfinishedLogin']
}) {
  const login = unfinishedLogin()
  const store = createStore<EntryFormState>(() => ({
    mode: login ? 'login' : first,
    login: login ?? '',
    password: '',
    isBusy: false,
  }))
  const set = store.setState
  // `setState` merges, so these keys must be present as undefined; left out, the old messages
  // would stay.
  const nothingSaid = { error: undefined, suggestion: undefined, previousLogin: undefined }

  async function findVariant(taken: string) {
    // Asks one variant at a time and stops at the first free one.
    for (const variant of loginVariants(taken))
      if ((await accounts.checkProfileEntry(variant)) === 'available') return variant
    return undefined
  }

  async function chooseLogin(typed: string) {
    if (!isNewLoginValid(typed)) throw new AuthFlowError('entry.loginHelper')
    const state = await accounts.checkProfileEntry(typed)
    if (state === 'available') {
      set({ mode: 'password' })
    } else {
      const previousLogin = state === 'password' ? typed.trim().toLowerCase() : undefined
      set({ error: i18n.t('entry.loginTaken'), previousLogin })
      // The message that the login is taken is set first, so it shows while variants are tried. A
      // failed search just gives no suggestion and doesn't replace that message.
      set({ suggestion: await findVariant(typed.trim()).catch(() => undefined) })
    }
  }

  async function submit() {
    const state = store.getState()
    if (!canSubmit(state)) return
    const { mode, login: typed, password } = state
    set({ ...nothingSaid, isBusy: true })
    try {
      if (mode === 'create') await chooseLogin(typed)
      else if (mode === 'password') await accounts.createPasswordAccount(typed, password)
      else await accounts.signInWithPassword(typed, password)
    } catch (error) {
      set({ error: error instanceof Error ? error.message : i18n.t('welcome.errorGeneric') })
      // The attempt failed, but the registration may have been left unfinished under this very
      // login. The next submit then signs in with the password instead of making the account
      // again.
      if (mode === 'password' && unfinishedLogin() === typed.trim().toLowerCase()) set({ mode: 'login' })
    }
    set({ isBusy: false })
  }

  function typeLogin(typed: string) {
    const { mode, login: before } = store.getState()
    const bare = (mode === 'login' ? typed : typed.trim()).replace(/^@/, '')
    const text = bare.slice(0, longestLogin[mode])
    set(nothingSaid)
    // The refused text isn't stored: the field keeps its last good login and only the error
    // changes.
    if (mode !== 'login' && /\W/.test(text)) {
      set({ error: i18n.t('entry.loginAlphabet') })
    } else {
      // The password step rests on a check of the old login. Going from "anna" to "anna1" returns
      // to `create`, so the new one is checked too.
      if (mode === 'password' && text !== before) set({ mode: 'create', password: '' })
      set({ login: text, error: text === bare ? undefined : i18n.t('entry.loginHelper') })
    }
  }

  return {
    store,
    submit,
    typeLogin,
    typePassword: (password: string) => set({ password, error: undefined }),
    takeSuggestion: () => set(({ login, suggestion }) => ({ ...nothingSaid, login: suggestion ?? login })),
    switchTo: (mode: EntryMode, known = '') => {
      // Ignored during a submit, which may still set the mode itself.
      if (!store.getState().isBusy) set({ ...nothingSaid, mode, login: known, password: '' })
    },
  }
}
