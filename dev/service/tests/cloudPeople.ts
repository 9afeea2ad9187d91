// Those who use bots and channels: people as a page lets them, and bots' programs.
import type {
  BotMethods,
  CloudMethod,
  CloudParams,
  CloudResponse,
  CloudResult,
} from '../../../supabase/functions/_cloud/contract.ts'
import type { Service } from '../index.ts'
import { connect, done } from './person.ts'

/**
 * The awaited result of visitor, so this type follows whatever that function returns.
 */
export type Visitor = Awaited<ReturnType<typeof visitor>>

/**
 * The authorization field holds the access token as it was at sign-in, for requests made without
 * the client, and nothing here renews it.
 */
export async function visitor(service: Pick<Service, 'url' | 'publicKey'>, name: string) {
  const client = connect(service)
  const data = { handle: name, display_name: name, ruvo_entry_version: 2 }
  const { user, session } = await done(client.auth.signInAnonymously({ options: { data } }))
  return { client, id: user!.id, authorization: `Bearer ${session!.access_token}` }
}

/**
 * Gives back the response whole, refusals included, where ask throws them. The default key is made
 * anew for each call, so two equal calls count as two requests unless the caller passes the same
 * key.
 */
export async function answer(
  { client }: Pick<Visitor, 'client'>,
  method: string,
  params: unknown,
  key: string = crypto.randomUUID(),
) {
  const headers = { 'Idempotency-Key': key }
  return done(client.functions.invoke<CloudResponse>('cloud-owner', { body: { method, params }, headers }))
}

export const ask = async <M extends CloudMethod>(
  who: Pick<Visitor, 'client'>,
  method: M,
  params: CloudParams<M>,
  key?: string,
) => resultOf(await answer(who, method, params, key)) as CloudResult<M>

/** In the dialogue with the master, as people do it. */
export async function makeBot(owner: Pick<Visitor, 'client'>, username: string) {
  await ask(owner, 'master.action', { command: '/newbot' })
  // First the bot's name, then its username. Each text carries the version read just before it, so
  // these steps can't run side by side.
  for (const text of ['Магазин', username]) {
    const { version } = await ask(owner, 'master.get', {})
    await ask(owner, 'master.action', { text, version })
  }
  const { version } = await ask(owner, 'master.get', {})
  const { bot, token } = await ask(owner, 'master.action', { command: 'confirm', version })
  return { ...bot!, token: token! }
}

/** As a bot's program asks, with the token it was given. */
export async function askAsBot<M extends keyof BotMethods>(
  { url }: Pick<Service, 'url'>,
  token: string,
  method: M,
  params: BotMethods[M]['params'],
) {
  const headers = { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' }
  const response = await fetch(`${url}/v1/bot/${method}`, {
    method: 'POST',
    headers,
    body: JSON.stringify(params),
  })
  // The HTTP status goes along so that a refusal thrown here carries it; one thrown by ask has an
  // undefined status.
  return resultOf((await response.json()) as CloudResponse, response.status) as BotMethods[M]['result']
}

/** A refusal is thrown with its code. */
export function resultOf(response: CloudResponse, status?: number) {
  // The fields of the response's error are copied onto the Error, so a test can match its code
  // directly.
  if (!response.ok) throw Object.assign(new Error(response.error.message), response.error, { status })
  return response.result
}
