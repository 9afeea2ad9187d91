/*
 * Runs the edge functions inside the test process, against a database with hosted rights, and
 * drives them through ordinary Supabase clients. The setup has a fixed order: the platform SQL as
 * admin, the migrations as `owner`, then the service on that database, and last the functions,
 * whose handlers land in the `functions` map. `connect` gives a client that sends a call for a
 * mapped function straight to its handler and all else to the service. The tests share one
 * database and lean on their order: the one about leaving expects no accounts at its end, while
 * the later ones leave some behind.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import pg from 'pg'
import { createClient } from '@supabase/supabase-js'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { BotUpdate } from '../../../supabase/functions/_cloud/contract.ts'
import { serveHosted } from '../../../supabase/functions/_platform/hosted.ts'
import type { EdgeFunction } from '../../../supabase/functions/_platform/platform.ts'
import { migrate } from '../database/prepare.ts'
import { startPostgres } from '../database/tests/postgres.ts'
import { type Service, startService } from '../index.ts'
import { readKeys } from '../keys.ts'
import { ask, makeBot } from './cloudPeople.ts'
import { addDevice, done, PASSWORD, refusal, register } from './person.ts'

// The migrations and functions with the rights that they have on a hosted project. Its account service is stood in for
// by the local one; its file store is missing.
let postgres: Awaited<ReturnType<typeof startPostgres>>
let owner: pg.Client
let directory: string
let service: Service
const functions = new Map<string, (request: Request) => Promise<Response>>()

/**
 * Resolved against this module and not the working directory, so the tests can be started from
 * anywhere.
 */
const sqlFile = (path: string) => readFile(new URL(path, import.meta.url), 'utf8')

beforeAll(async () => {
  postgres = await startPostgres()
  const root = postgres.admin()
  await root.connect()
  // PostgreSQL takes an encoding or locale other than that of the template only from `template0`.
  // A database cannot be created from within itself, hence this first connection and a second one
  // to `hosted`.
  await root.query(`create database hosted template template0 encoding 'UTF8' locale 'C.UTF-8'`)
  await root.end()
  const admin = postgres.admin('hosted')
  await admin.connect()
  await admin.query(await sqlFile('../database/platform.sql'))
  await admin.query(await sqlFile('./hosted.sql'))
  await admin.end()

  // The functions get this same role in `SUPABASE_DB_URL` below, so migrations and functions work
  // with the same rights.
  owner = new pg.Client(postgres.url('hosted', 'owner', 'secret'))
  await owner.connect()
  // For a text of several statements `pg` gives an array of results, which has no `rows`; the
  // empty list stands in for it.
  await migrate(async (sql, params) => (await owner.query(sql, params)).rows ?? [])
  // its two extensions exist only there
  await owner.query((await sqlFile('../../../supabase/hosted.sql')).replaceAll(/^create extension.*$/gm, ''))

  directory = await mkdtemp(join(tmpdir(), 'talvek-'))
  service = await startService({ directory, databaseUrl: postgres.url('hosted') })
  // Read from the directory that the service was started with, so that functions and service agree
  // on the key.
  const { serviceKey } = await readKeys(directory)
  const settings = new Map([
    ['SUPABASE_URL', service.url],
    ['SUPABASE_SERVICE_ROLE_KEY', serviceKey],
    ['SUPABASE_ANON_KEY', service.publicKey],
    ['SUPABASE_DB_URL', postgres.url('hosted', 'owner', 'secret')],
    ['TALVEK_TEXTS_NUMBER', '+447700900100'],
    ['TALVEK_TEXTS_KEY', 'key of the gateway'],
  ])
  for (const name of [
    'protect-profile',
    'profile-password-login',
    'delete-profile-account',
    'phone-auth',
    'phone-text',
    'cloud-owner',
    'cloud',
  ]) {
    const path = `../../../supabase/functions/${name}/index.ts`
    const { default: answer } = (await import(path)) as { default: EdgeFunction }
    // The callback takes the finished handler and keeps it under the function's name, which is
    // also the last part of its path. That is how `connect` finds it.
    serveHosted(answer, (run) => functions.set(name, run), settings)
  }
}, 120_000)

afterAll(async () => {
  // The service goes first, since it works on both the database and the directory that are taken
  // away after it.
  await service.close()
  await owner.end()
  await postgres.stop()
  await rm(directory, { recursive: true })
})

/** A page whose functions run as on a hosted project, behind a gateway that knows its address. */
function connect(address: string) {
  const throughGateway: typeof fetch = (input, init) => {
    const request = new Request(input, init)
    // `/functions/v1/phone-auth` becomes `phone-auth` and is found in the map. `/auth/v1/user`
    // stays as it is, matches no name and goes over the network to the service.
    const run = functions.get(new URL(request.url).pathname.replace('/functions/v1/', ''))
    // `set` replaces a value that the caller may have sent, so the address is the one given to
    // `connect`.
    request.headers.set('cf-connecting-ip', address)
    return run ? run(request) : fetch(request)
  }
  // Each client keeps its session in memory only, so several people can be signed in side by side,
  // and no refresh timer outlives the test.
  const auth = { persistSession: false, autoRefreshToken: false }
  return createClient(service.url, service.publicKey, { auth, global: { fetch: throughGateway } })
}

/**
 * The first column of the first row. A query without rows throws here, so it cannot pass for a
 * value.
 */
const value = async (sql: string) => Object.values((await owner.query(sql)).rows[0] as object)[0] as unknown

test('the scheduled work runs', async () => {
  const { rows } = await owner.query<{ command: string }>('select command from cron.job')
  expect(rows).toHaveLength(6)
  // Run by hand and one after another, so the test need not wait for a schedule; a command that
  // fails rejects and fails the test.
  for (const { command } of rows) await owner.query(command)
  expect(await value('select url from net.asked')).toBe('https://project.example/functions/v1/media-sweep')
})

test('people register, sign in and leave', async () => {
  const anna = await register(service, 'anna', connect('198.51.100.1'))
  // A function and not a value, because the address is read again after it was overwritten and the
  // sign-ins ran.
  const address = () => value(`select email from auth.users where id = '${anna.id}'`)
  expect(await address()).not.toContain(anna.id.replaceAll('-', ''))

  // Every call makes a new client, so no sign-in profits from the session of another.
  const signIn = (from: string, password = PASSWORD) =>
    connect(from).functions.invoke('profile-password-login', { body: { handle: 'anna', password } })
  // an address from before, which everybody could tell
  await owner.query(`update auth.users set email = replace(id::text, '-', '') || '@login.talvek.invalid'`)
  // With the sign-in inside `register` these make ten from one address, as many as the wrong ones
  // that are let through further down.
  await Promise.all(Array.from({ length: 9 }, () => done(signIn('198.51.100.1'))))
  // Signing in has replaced the address that was set by hand above.
  expect(await address()).not.toContain(anna.id.replaceAll('-', ''))
  // Right passwords leave no attempt behind, so they use up nothing of what an address may try.
  expect(await value('select count(*)::int from private.attempts')).toBe(0)

  // of a computer that was removed, the account service forgets a session that could still set a password
  const computer = connect('198.51.100.1')
  const { accessToken, refreshToken } = await done(signIn('198.51.100.1'))
  await done(computer.auth.setSession({ access_token: accessToken, refresh_token: refreshToken }))
  // The second device is added by the computer's own session, then removed by Anna, who names her
  // first device as the current one.
  const removed = { target_device_id: await addDevice(computer, anna.id), current_device_id: anna.device }
  await done(anna.client.rpc('remote_sign_out_device', removed))
  // `getUser` asks the account service and does not just read the stored token, so this shows that
  // the session is gone there too.
  expect((await computer.auth.getUser()).error).toMatchObject({ name: 'AuthSessionMissingError' })

  // somebody tries passwords: that stops nobody else
  const wrong = await Promise.all(
    Array.from({ length: 12 }, () => refusal(signIn('198.51.100.2', 'a wrong one'))),
  )
  // Twelve at once, of which exactly ten are answered as wrong passwords; the other two get
  // another status. Sending them together shows that the count also holds for parallel requests.
  expect(wrong.filter((answer) => answer?.status === 400)).toHaveLength(10)
  // Same account, other address: the attempts above have not locked the account itself.
  await done(signIn('198.51.100.1'))

  await done(anna.client.functions.invoke('delete-profile-account', { body: { confirm: 'DELETE' } }))
  expect(await value('select count(*)::int from auth.users')).toBe(0)
})

test('a gateway brings the text that confirms a number, in its own words', async () => {
  const client = connect('198.51.100.3')
  // Hides the imported `ask` within this test and calls `phone-auth` instead.
  const ask = (action: string, fields: object) =>
    done(client.functions.invoke('phone-auth', { body: { action, ...fields } }))
  const device = { deviceId: crypto.randomUUID(), publicKey: `${'n'.repeat(43)}=`, deviceName: 'Компьютер' }
  // The whole answer serves as the ticket: its fields are sent back with `status` and `complete`,
  // and its `message` is what the person would text.
  const ticket = await ask('start', { phone: '+79005550142', purpose: 'login', ...device })
  // Calls the handler directly, as a gateway has no client or session. It sends a form, and the
  // number comes without the plus that `start` was given.
  const text = (key: string) =>
    functions.get('phone-text')!(
      new Request(`https://project.example/functions/v1/phone-text?key=${encodeURIComponent(key)}`, {
        method: 'POST',
        body: new URLSearchParams({ MSISDN: '79005550142', Body: ticket.message as string }),
      }),
    )
  expect((await text('a guess')).status).toBe(403)
  // The refused text carried the right message, so only the key kept the ticket waiting.
  expect(await ask('status', ticket)).toEqual({ state: 'waiting' })
  expect((await text('key of the gateway')).status).toBe(200)

  // The hash is traded for a session on the same client, which `onboard` then uses to name the new
  // profile.
  const { userId, tokenHash } = await ask('complete', ticket)
  await done(client.auth.verifyOtp({ token_hash: tokenHash, type: 'email' }))
  await ask('onboard', { name: 'Анна' })
  expect(await value(`select display_name from profiles where id = '${userId}'`)).toBe('Анна')
})

test('a bot hears all that is written at once, each once and in order', async () => {
  const people = await Promise.all(
    Array.from({ length: 6 }, async () => {
      const client = connect('198.51.100.4')
      await done(client.auth.signInAnonymously())
      return { client }
    }),
  )
  const { id: bot_id, token } = await makeBot(people[0], 'busy_bot')
  // Asks for what follows the update `after`; 0 asks from the beginning. The bot shows its own
  // token, not a person's session.
  const updates = async (after: number) => {
    const request = new Request('https://project.example/cloud/v1/bot/updates', {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
      body: JSON.stringify({ after, wait: 5 }),
    })
    const { result } = (await (await functions.get('cloud')!(request)).json()) as { result: BotUpdate[] }
    return result
  }
  // Six people with eight texts each give 48, from `0 0` to `5 7`. They are already in sorted
  // order, which the last comparison relies on.
  const texts = people.flatMap((_, person) => Array.from({ length: 8 }, (_, count) => `${person} ${count}`))
  // Not awaited yet, so that the bot reads while people are still writing.
  const writing = people.map(async (person, at) => {
    const { id: chat_id } = await ask(person, 'start', { bot_id })
    const own = texts.filter((text) => text.startsWith(`${at} `))
    await Promise.all(
      own.flatMap((text) => {
        // One key for both sends of a text: it marks them as the same message, of which the bot
        // may hear only one.
        const key = crypto.randomUUID()
        // everybody presses twice
        return [1, 2].map(() => ask(person, 'sendMessage', { chat_id, text, entities: [] }, key))
      }),
    )
  })
  const heard: BotUpdate[] = []
  // Waits for 54 updates: 48 texts and one start for each of the six people. Each round goes on
  // from the last id heard.
  while (heard.length < people.length + texts.length) heard.push(...(await updates(heard.at(-1)?.id ?? 0)))
  // Awaited only now, so that a failed send still fails the test.
  await Promise.all(writing)
  // The ids must run from 1 to 54 without a gap, a repeat or a swap.
  expect(heard.map(({ id }) => id)).toEqual(heard.map((_, at) => at + 1))
  // Updates without a message drop out here. The texts are sorted because those of different
  // people arrive mixed.
  expect(heard.flatMap((update) => ('message' in update ? update.message.text : [])).toSorted()).toEqual(
    texts,
  )
})
