/*
 * Calls the service's functions over HTTP, signed in and not, and checks the status and body of
 * their answers. The tests share one service and one registered person. Later tests leave the
 * client aside where they need the bare response: for the headers that browsers check, and for
 * REST requests that are broken on purpose.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import { connect, done, type Person, register } from './person.ts'

let service: Service
let anna: Person

beforeAll(async () => {
  service = await startService()
  anna = await register(service, 'anna')
})
afterAll(() => service.close())

type Case = [name: string, who: 'anna' | 'nobody', body: object, status: number, answer: object]
/**
 * An error meant for people: it starts with a capital Cyrillic letter, ends with a full stop and
 * has something in between, so a bare code like password_login_failed doesn't pass. Ё lies outside
 * the range А-Я and wouldn't count as a capital here.
 */
const refused = { error: expect.stringMatching(/^[А-Я].+[.]$/) }

// toString and constructor are names that every plain object inherits, so a function that looks up
// its actions by name must still treat them as unknown. cloud-owner reports refusals with status
// 200 and ok false, so its cases look at the code instead. An expected {} accepts any object, but
// an empty list must really be empty: the path ../keys.json is no error, it just yields no items.
test.each<Case>([
  ['send-push', 'anna', { conversationId: 'x', messageId: 'x', preview: 'текст' }, 200, {}],
  ['send-push', 'nobody', {}, 401, refused],
  ['send-call-push', 'anna', { callId: 'x', event: 'incoming' }, 200, {}],
  ['call-ice', 'anna', {}, 200, { iceServers: [] }],
  ['cloud-owner', 'anna', { method: 'capabilities' }, 200, { ok: true, result: { enabled: true } }],
  ['cloud-owner', 'anna', { method: 'toString' }, 200, { ok: false, error: { code: 'INVALID' } }],
  ['cloud-owner', 'nobody', { method: 'inbox' }, 200, { ok: false, error: { code: 'UNAUTHORIZED' } }],
  ['phone-auth', 'nobody', { action: 'config' }, 200, { enabled: true, recipient: '+447700900100' }],
  [
    'phone-auth',
    'nobody',
    { action: 'password', phone: '+7', password: 'x' },
    400,
    { error: 'password_login_failed' },
  ],
  ['phone-auth', 'nobody', { action: 'toString' }, 400, { error: 'unavailable' }],
  ['phone-text', 'anna', { from: '+79005550142', text: 'TALVEK' }, 403, refused],
  ['link-preview', 'anna', { url: 'https://127.0.0.1/' }, 422, refused],
  ['link-preview', 'nobody', { url: 'https://127.0.0.1/' }, 401, refused],
  ['media-access', 'anna', { action: 'constructor' }, 400, refused],
  ['media-access', 'anna', { action: 'download', paths: Array.from({ length: 101 }, String) }, 400, refused],
  ['media-access', 'anna', { action: 'download', paths: ['../keys.json'] }, 200, { items: [] }],
  ['media-sweep', 'anna', {}, 403, refused],
  ['prepare-device-link', 'anna', { requestId: "'; drop" }, 409, refused],
  ['ai-agent-run', 'anna', {}, 400, refused],
  ['ai-brain', 'anna', {}, 403, refused],
  ['ai-social-action', 'anna', { action: 'prepare_media' }, 200, refused],
  ['ai-social-action', 'nobody', { action: 'execute' }, 401, refused],
  ['ai-nothing', 'anna', {}, 404, refused],
  ['_platform', 'anna', {}, 404, refused],
])('%s for %s with %j answers %i', async (name, who, body, status, answer) => {
  // Nobody is a client that never signed in, not a person with fewer rights.
  const { client } = who === 'anna' ? anna : { client: connect(service) }
  const { data, error, response } = await client.functions.invoke(name, { body })
  // For a failed status the client leaves data null and keeps the response in error.context, so
  // the body is read from there.
  expect({ status: response?.status, answer: data ?? (await error.context.json()) }).toMatchObject({
    status,
    answer,
  })
})

test('pages on this machine may read every answer, failures too; other sites none', async () => {
  // Node's fetch sends the Origin it is given and doesn't hide the answer as a browser would, so
  // the header can be read for both sites.
  const ask = async (path: string, origin: string, method = 'POST') => {
    const { headers } = await fetch(`${service.url}${path}`, { method, headers: { Origin: origin } })
    return headers.get('access-control-allow-origin')
  }
  const page = 'http://127.0.0.1:41234'
  for (const path of [
    '/rest/v1/messages',
    '/auth/v1/token',
    '/functions/v1/nothing',
    '/media/v1/x/0',
    '/nowhere',
  ]) {
    // The path is part of the comparison so that a failure tells which one it was.
    expect([path, await ask(path, page), await ask(path, 'https://example.org')]).toEqual([path, page, null])
  }
  // Before a PATCH with such headers a browser asks for leave this way, and the service has to
  // name the same headers in its answer.
  const preflight = await fetch(`${service.url}/rest/v1/messages`, {
    method: 'OPTIONS',
    headers: {
      Origin: page,
      'Access-Control-Request-Method': 'PATCH',
      'Access-Control-Request-Headers': 'authorization,prefer',
    },
  })
  expect(preflight.headers.get('access-control-allow-headers')).toBe('authorization,prefer')
  expect(preflight.headers.get('access-control-allow-methods')).toContain('PATCH')
})

test('a hundred ids fit into an address, and a broken request gets a sentence', async () => {
  // With her own that makes 101 ids of 36 characters, over 3,600 in the address alone. The random
  // ones belong to nobody, so only Anna's profile comes back.
  const ids = Array.from({ length: 100 }, () => crypto.randomUUID())
  expect(
    await done(
      anna.client
        .from('profiles')
        .select('id')
        .in('id', [...ids, anna.id]),
    ),
  ).toEqual([{ id: anna.id }])
  // The codes tell who refused: those of five characters are Postgres's own, for a value that is
  // no id, a missing column and a missing table, while PGRST100 means the address itself couldn't
  // be parsed.
  const broken: [string, number, string][] = [
    ['profiles?select=id&id=eq.x', 400, '22P02'],
    ['profiles?select=nothing', 400, '42703'],
    ['profiles?select=id&id=like.x', 400, 'PGRST100'],
    ['profiles?select=id;drop', 400, 'PGRST100'],
    ['nothing?select=id', 404, '42P01'],
  ]
  const { session } = (await anna.client.auth.getSession()).data
  const headers = { apikey: service.publicKey, Authorization: `Bearer ${session!.access_token}` }
  for (const [path, status, code] of broken) {
    const answer = await fetch(`${service.url}/rest/v1/${path}`, { headers })
    expect([path, answer.status, ((await answer.json()) as { code: string }).code]).toEqual([
      path,
      status,
      code,
    ])
  }
  // Without a filter this would mean every message, so it has to be refused although she is signed
  // in.
  const everything = await fetch(`${service.url}/rest/v1/messages`, { method: 'DELETE', headers })
  expect(everything.status).toBe(400)
})
