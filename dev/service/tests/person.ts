/*
 * Shared steps for the tests: makes people who are fully registered, lets them act, and turns
 * results into something easy to check. `register` walks through the same calls as a page and
 * returns the client with its session, which the other helpers then use. `done` is for calls that
 * must succeed and `refusal` for function calls that must fail. `listen` collects database changes
 * and lets a test wait for one of them.
 */
import { createClient, type RealtimePostgresChangesPayload } from '@supabase/supabase-js'
import type { Row } from '../database/index.ts'
import type { Service } from '../index.ts'

/**
 * Taken from what `register` returns, so the type follows when a field is added there.
 */
export type Person = Awaited<ReturnType<typeof register>>
type Change = RealtimePostgresChangesPayload<Row>

export const PASSWORD = 'Пароль из десяти'

/** `line`: in place of the usual `fetch`, for one that drops. */
export const connect = ({ url, publicKey }: Pick<Service, 'url' | 'publicKey'>, line?: typeof fetch) =>
  createClient(url, publicKey, {
    auth: { persistSession: false, autoRefreshToken: false },
    ...(line && { global: { fetch: line } }),
  })

/** Throws what the client only reports. */
export async function done<T>(call: PromiseLike<{ data: T; error: unknown }>): Promise<NonNullable<T>> {
  const { data, error } = await call
  if (error) throw error
  // Only the type drops the null: a call that succeeds without data still gives null at run time.
  return data as NonNullable<T>
}

/** As a page does it, step by step. */
export async function register(service: Service, handle: string, client = connect(service)) {
  // The handle doubles as the display name, so two people need two handles.
  const metadata = { handle, display_name: handle, ruvo_entry_version: 2 }
  const { user } = await done(client.auth.signInAnonymously({ options: { data: metadata } }))
  const id = user!.id
  // Filler in place of a real sealed key. The salt has 24 characters, the length of 16 bytes in
  // base64.
  const sealed = {
    version: 1,
    algorithm: 'x',
    kdf: 'x',
    kdf_iterations: 1,
    salt: `${'s'.repeat(22)}==`,
    ciphertext: 'x',
    nonce: 'x',
    aad: 'x',
  }
  await done(
    client
      .from('profile_key_backups')
      .upsert({ user_id: id, ...sealed, updated_at: new Date().toISOString() }),
  )
  // Gives the anonymous account its password. The sign-in on the next line needs it, and so it
  // cannot come earlier.
  await done(client.functions.invoke('protect-profile', { body: { password: PASSWORD, stableAlias: true } }))
  // Replaces the anonymous session with one gained by password; the device and the name are saved
  // with that one.
  await signIn(client, handle)
  const device = await addDevice(client, id)
  await done(client.rpc('save_profile_name', { given_name: handle, family_name: '' }))
  return { client, id, handle, device }
}

export async function signIn(client: ReturnType<typeof connect>, handle: string, password = PASSWORD) {
  const tokens = await done(client.functions.invoke('profile-password-login', { body: { handle, password } }))
  // The function names its tokens in another style than the client expects, so they are passed on
  // by hand.
  await done(client.auth.setSession({ access_token: tokens.accessToken, refresh_token: tokens.refreshToken }))
}

/**
 * The client must already be signed in as `user`. The key is 43 letters and one `=`, the length of
 * 32 bytes in base64.
 */
export async function addDevice(client: ReturnType<typeof connect>, user: string) {
  const id = crypto.randomUUID()
  const row = { id, user_id: user, name: 'Компьютер', public_key: `${'A'.repeat(43)}=` }
  await done(client.from('devices').insert({ ...row, last_seen_at: new Date().toISOString() }))
  return id
}

/**
 * Asked for by `from`, with the rights of that person; `single` makes anything but one row an
 * error.
 */
export async function directChat(from: Person, to: Person) {
  const chat = await done(
    from.client.rpc('create_direct', { target_user_id: to.id }).single<{ conversation_id: string }>(),
  )
  return chat.conversation_id
}

/**
 * Only builds the row, and the caller inserts it. The id is chosen here, so a test can look for
 * the message in a feed or a query without reading it back.
 */
export const message = (sender: Pick<Person, 'id'>, conversation: string, ciphertext = 'x') => ({
  id: crypto.randomUUID() as string,
  conversation_id: conversation,
  sender_id: sender.id,
  kind: 'text',
  ciphertext,
  nonce: 'x',
  aad: 'x',
})

/** All that reaches a page which listens to these tables without a filter. */
export async function listen({ client }: { client: ReturnType<typeof connect> }, tables: string[]) {
  const heard: Change[] = []
  // A random name lets one client listen several times without its channels getting mixed up.
  let channel = client.channel(`sync-${crypto.randomUUID()}`)
  // All tables are added before `subscribe`, because the client sends the list along when it
  // joins.
  for (const table of tables) {
    channel = channel.on('postgres_changes', { event: '*', schema: 'public', table }, (change: Change) => {
      heard.push(change)
    })
  }
  // Returns only once the subscription stands, so a change made after `listen` is not missed.
  await new Promise<void>((resolve, reject) => {
    channel.subscribe((status, error) =>
      status === 'SUBSCRIBED' ? resolve() : reject(error ?? new Error(status)),
    )
  })
  return {
    heard,
    // Searches from the start of the list each time, so it also finds what was heard before the
    // call, and the same change can be found twice. The condition has to be narrow enough to fit
    // only the one that is meant.
    async until(fits: (change: Change) => boolean) {
      // A hundred looks, 10 ms apart, make about a second.
      for (let wait = 0; wait < 1_000; wait += 10) {
        const change = heard.find(fits)
        if (change) return change
        await new Promise((resolve) => setTimeout(resolve, 10))
      }
      throw new Error(
        `Not heard within a second, but ${JSON.stringify(heard.map(({ table, eventType }) => [table, eventType]))}`,
      )
    },
  }
}

/** What a failed function says to the page. */
export async function refusal(call: PromiseLike<{ error: unknown }>) {
  // Null when the call went well, so a test that expects a refusal fails on its comparison. The
  // context is the response itself, whose body is read here and can be read only once.
  const { error } = (await call) as { error: { context: Response } | null }
  return (
    error && {
      status: error.context.status,
      ...((await error.context.json()) as { error: string; code?: string }),
    }
  )
}
