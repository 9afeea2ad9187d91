// All that accounts ask of the service, by the names it knows. Failures are thrown.
import {
  FunctionsFetchError,
  FunctionsHttpError,
  isAuthError,
  isAuthSessionMissingError,
  type SupabaseClient,
  type User,
} from '@supabase/supabase-js'

import { withRequestDeadline } from '../service/deadlines.ts'
import { signInSecret } from './keyBackup/passwordKeys.ts'
import type { BackupRow } from './keyBackup/sealedKeys.ts'
import { UnreachableError } from './failures.ts'
import type { ProfileEntryState } from './types.ts'

export type ProfileRow = {
  handle: string
  display_name: string
  avatar_path: string | null
  first_name: string | null
  last_name: string | null
  profile_name_required: boolean
}

export type PasswordLoginTokens = { userId: string; accessToken: string; refreshToken: string }

type Answer = { data: unknown; error: unknown; status: number }
type Request = { abortSignal(signal: AbortSignal): PromiseLike<Answer> }
type ReadRequest = Request & {
  retry(enabled: boolean): ReadRequest
  setHeader(name: string, value: string): Request
}

/** The word that the service asks for before it ends an account. */
const CONFIRMATION = 'DELETE'

export type AccountService = ReturnType<typeof createAccountService>

export function createAccountService({ backend }: { backend: SupabaseClient }) {
  const backups = () => backend.from('profile_key_backups')
  const isHandleAvailable = (handle: string) =>
    answer<boolean>(backend.rpc('is_handle_available', { requested_handle: handle }))
  const signInBySecret = (handle: string, secret: string) =>
    tokensOf(call(backend, 'profile-password-login', { handle, password: secret }))

  return {
    isHandleAvailable,

    entryState: (handle: string) =>
      answer<ProfileEntryState>(backend.rpc('profile_entry_state', { requested_handle: handle })),

    saveName: (firstName: string, lastName: string) =>
      answer<ProfileRow & { id: string }>(
        backend.rpc('save_profile_name', { given_name: firstName, family_name: lastName }),
      ),

    /** With tokens, as the person whom they belong to: nobody is signed in for this. */
    async profile(userId: string, tokens?: PasswordLoginTokens): Promise<ProfileRow | undefined> {
      const columns = 'handle,display_name,avatar_path,first_name,last_name,profile_name_required'
      const rows = backend.from('profiles').select(columns).eq('id', userId)
      return (await read<ProfileRow>(rows, tokens))[0]
    },

    async backup(userId: string, tokens?: PasswordLoginTokens): Promise<BackupRow | undefined> {
      const columns = 'version,algorithm,kdf,kdf_iterations,salt,ciphertext,nonce,aad'
      return (await read<BackupRow>(backups().select(columns).eq('user_id', userId), tokens))[0]
    },

    /** Writes only over the row that was read; false when another computer was faster. */
    async replaceBackup(userId: string, row: BackupRow, previous: BackupRow | undefined): Promise<boolean> {
      const values = { ...row, updated_at: new Date().toISOString() }
      try {
        const written = previous
          ? backups().update(values).eq('user_id', userId).eq('nonce', previous.nonce).select('user_id')
          : backups()
              .insert({ user_id: userId, ...values })
              .select('user_id')
        return (await answer<unknown[]>(written)).length > 0
      } catch (error) {
        if ((error as { code?: string }).code === '23505') return false
        throw error
      }
    },

    signInByName: async (handle: string, password: string) =>
      signInBySecret(handle, await signInSecret(password)),
    signInBySecret,

    async signInByPhonePassword(phone: string, password: string) {
      const secret = await signInSecret(password)
      return tokensOf(call(backend, 'phone-auth', { action: 'password', phone, password: secret }))
    },

    /** Gives the signed-in profile a password, or a new one. */
    async protect(userId: string, password: string) {
      const { userId: answered } = await call<{ userId?: string }>(backend, 'protect-profile', {
        password: await signInSecret(password),
        stableAlias: true,
      })
      if (answered !== userId) throw new Error('login_failed')
    },

    /** How the service sees the signed-in account now; the stored session may be older. */
    currentUser: () => userOf(backend.auth.getUser()),

    /** Deleted for good: an ended session alone, as after a new password, tells nothing of that. */
    async isGone(last?: { handle: string }): Promise<boolean> {
      const { error } = await backend.auth.getUser()
      if (!error) return false
      if (isNoAnswer(error.status) && !isAuthSessionMissingError(error)) throw new UnreachableError(error)
      return error.code === 'user_not_found' || (!!last && isHandleAvailable(last.handle))
    },

    signUp: (metadata: Record<string, unknown>) =>
      userOf(backend.auth.signInAnonymously({ options: { data: metadata } })),

    async enter({ userId, accessToken, refreshToken }: PasswordLoginTokens): Promise<User> {
      const session = { access_token: accessToken, refresh_token: refreshToken }
      const user = await userOf(backend.auth.setSession(session))
      // The client reads from the token when it runs out, by the service's clock. A new one is known by how long it lasts.
      await backend.auth.refreshSession().catch(() => {})
      if (user.id !== userId) throw new Error('login_failed')
      return user
    },

    deleteTemporaryAccount: () => isDeleted(call(backend, 'delete-anonymous-account')),
    deleteTemporaryAccountDirectly: () => answer<boolean>(backend.rpc('delete_current_anonymous_account')),
    deleteAccount: () => isDeleted(call(backend, 'delete-profile-account', { confirm: CONFIRMATION })),
  }
}

/** Also an answer that says nothing but "later" is none. */
const isNoAnswer = (status: number | undefined) => !status || status >= 500

async function answer<T>(request: Request): Promise<T> {
  const { data, error, status } = await withRequestDeadline((signal) => request.abortSignal(signal)).catch(
    (late: unknown) => {
      throw new UnreachableError(late)
    },
  )
  if (!error) return data as T
  throw isNoAnswer(status) ? new UnreachableError(error) : error
}

/** Answered or failed at once: whoever waits here is a person, and the client's own repeats take seven seconds. */
function read<Row>(request: ReadRequest, tokens?: PasswordLoginTokens): Promise<Row[]> {
  const once = request.retry(false)
  return answer(tokens ? once.setHeader('Authorization', `Bearer ${tokens.accessToken}`) : once)
}

async function call<T>(backend: SupabaseClient, name: string, body?: object): Promise<T> {
  const { data, error } = await withRequestDeadline((signal) =>
    backend.functions.invoke<T>(name, { body, signal }),
  ).catch((late: unknown) => {
    throw new UnreachableError(late)
  })
  if (!error) return data as T
  if (error instanceof FunctionsFetchError) throw new UnreachableError(error)
  if (error instanceof FunctionsHttpError && isNoAnswer((error.context as Response).status))
    throw new UnreachableError(error)
  throw error
}

async function tokensOf(request: Promise<Partial<PasswordLoginTokens>>): Promise<PasswordLoginTokens> {
  const { userId, accessToken, refreshToken } = await request
  if (!userId || !accessToken || !refreshToken) throw new Error('login_failed')
  return { userId, accessToken, refreshToken }
}

const isDeleted = async (request: Promise<{ deleted?: boolean }>) => (await request).deleted === true

async function userOf(request: Promise<{ data: { user: User | null }; error: unknown }>): Promise<User> {
  const { data, error } = await request
  if (error) throw isAuthError(error) && isNoAnswer(error.status) ? new UnreachableError(error) : error
  if (!data.user) throw new Error('no_user')
  return data.user
}
