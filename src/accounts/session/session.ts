import { isAuthRetryableFetchError, type SupabaseClient, type User } from '@supabase/supabase-js'
import type { StoreApi } from 'zustand/vanilla'

import type { AppState, TextStore } from '../../service/surroundings.ts'
import { UnreachableError } from '../failures.ts'
import type { AccountService } from '../service.ts'
import type { Wipe } from '../flows/wiping.ts'
import type { AuthState, AuthUser } from '../types.ts'
import { createUntilDone } from '../untilDone.ts'
import type { Profiles } from './profiles.ts'
import type { Remembered } from './remembered.ts'

export type Session = ReturnType<typeof createSession>

/**
 * Keeps the signed-in person in step with the client's session. Only the service's word ends it: a session that
 * can't be renewed for want of a network shows the person as they were last seen.
 */
export function createSession({
  backend,
  service,
  store,
  profiles,
  remembered,
  secure,
  appState,
  wipe,
}: {
  backend: SupabaseClient
  service: AccountService
  store: StoreApi<AuthState>
  profiles: Profiles
  remembered: Remembered
  secure: TextStore
  appState: AppState
  wipe: Wipe
}) {
  let flows = 0
  /** Rises with everything that is newer than an answer under way. */
  let generation = 0
  let unfinished: string | null = null
  const check = createUntilDone({
    appState,
    work: () =>
      readSession().catch((error: unknown) => {
        store.setState({ loading: false }) // nobody waits before an empty window until the network or the disk is back
        throw error
      }),
  })
  const ended = new Set<AuthUser>()
  const wiping = createUntilDone({
    appState,
    async work() {
      for (const user of ended) {
        if (await service.isGone(user)) await wipe(user.id)
        ended.delete(user)
      }
    },
  })
  const { data } = backend.auth.onAuthStateChange((event, session) => {
    // The first event can't tell "signed out" from "no answer"; `readSession` can. A flow shows its own result.
    // Nothing is awaited here: the client waits for its listeners.
    if (event === 'INITIAL_SESSION' || flows) return
    if (event === 'SIGNED_OUT') over()
    else if (session) check.want()
  })

  /** What the next start shows first. */
  function remember(user: AuthUser | null, login: string | null) {
    unfinished = login
    void remembered.setProfile(user)
    void remembered.setUnfinishedLogin(login)
  }

  const rememberProfile = (user: AuthUser) => remember(user, user.needsProfileName ? user.handle : null)

  function show(user: AuthUser) {
    generation++
    // Read anew each time the window comes to the front, and hardly ever different.
    const isNews = JSON.stringify(user) !== JSON.stringify(store.getState().user)
    if (isNews) rememberProfile(user)
    store.setState({ loading: false, ...(isNews && { user, unfinishedLogin: null }) })
  }

  /** Whoever had yet to finish a registration can go on with its password. */
  function leave(unfinishedLogin = unfinished) {
    generation++
    remember(null, unfinishedLogin)
    store.setState({ user: null, loading: false, unfinishedLogin })
  }

  /** Ends the session on this computer, with or without the service. */
  async function end() {
    const { error } = await backend.auth.signOut({ scope: 'local' })
    // The client keeps a session that it couldn't report as ended.
    if (error) await secure.remove((backend.auth as unknown as { storageKey: string }).storageKey)
  }

  /** The service has ended it. No secret of a deleted account may stay, wherever it was deleted. */
  function over(unfinishedLogin?: string | null) {
    const { user } = store.getState()
    leave(unfinishedLogin)
    if (!user) return
    ended.add(user)
    wiping.want()
  }

  async function readSession() {
    const mine = ++generation
    const isCurrent = () => mine === generation && !flows
    // After a failure the client repeats it from memory for a minute, also when the network is back.
    Object.assign(backend.auth, { lastRefreshFailure: null })
    const { data, error } = await backend.auth.getSession()
    if (!isCurrent()) return
    if (data.session) return follow(data.session.user, isCurrent)
    if (!isAuthRetryableFetchError(error)) return over()
    throw error
  }

  async function follow(owner: User, isCurrent: () => boolean) {
    try {
      const profile = await profiles.read(owner)
      const isOver = profile && (await isReplaced(profile))
      if (!isCurrent()) return
      if (profile && !isOver) {
        show(profile)
      } else {
        await end()
        if (isCurrent()) over(profile?.handle ?? null)
      }
    } catch (error) {
      // Refused by the data, the session may have ended: asked for it, the client finds out and says so.
      if (!(error instanceof UnreachableError) && (await service.isGone())) {
        await end()
        if (isCurrent()) over()
        return
      }
      const sketch = await profiles.sketch(owner)
      const last = store.getState().user ?? (await remembered.profile())
      // These decide whether a sign-out deletes the account.
      const { isProtected, isAnonymous, isLinkedProfile } = sketch
      const known = last?.id === owner.id ? { ...last, isProtected, isAnonymous, isLinkedProfile } : sketch
      if (isCurrent()) show(known)
      throw error
    }
  }

  /**
   * A registration that was cut short after its password had reached the service: the password's session is the
   * one that lasts, and this one is about to end.
   */
  async function isReplaced(profile: AuthUser): Promise<boolean> {
    if (!profile.needsProfileName || profile.isProtected) return false
    return (await profiles.sketch(await service.currentUser())).isProtected
  }

  async function start() {
    const began = generation
    const [user, login] = await Promise.all([
      remembered.profile().catch(() => null),
      remembered.unfinishedLogin().catch(() => null),
    ])
    unfinished ??= login
    if (user && began === generation) store.setState({ user, loading: false })
    check.want()
  }

  return {
    start,
    rememberProfile,
    show,
    leave,
    end,

    /** Runs a sign-in or the like, which shows its own result. After a failure the session says who is there. */
    async flow<T>(work: () => Promise<T>): Promise<T> {
      let isDone = false
      flows++
      try {
        const result = await work()
        isDone = true
        return result
      } finally {
        flows--
        if (!isDone) await readSession().catch(() => check.want())
      }
    },
    isBusy: () => flows > 0,

    stop() {
      generation++
      data.subscription.unsubscribe()
      check.stop()
      wiping.stop()
    },
  }
}
