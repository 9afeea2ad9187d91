/*
 * Runs the cloud client against a real local service that the tests share, and the ids of repeated
 * changes against a fake call. The first test signs its person out, so the one about files
 * registers somebody else.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../../../dev/service/index.ts'
import { type Person, register } from '../../../dev/service/tests/person.ts'
import { createChanges } from './changes.ts'
import { createCloudClient } from './client.ts'

let service: Service
let anna: Person

beforeAll(async () => {
  service = await startService()
  anna = await register(service, 'anna')
})
afterAll(() => service.close())

test('a method answers, a refusal keeps its words, and nobody asks without a session', async () => {
  const cloud = createCloudClient({ backend: anna.client, fetch, origin: service.url })
  expect(await cloud.call('capabilities', {})).toHaveProperty('enabled')
  // The cast gets a name past the types that plain objects inherit, so a careless lookup by name
  // would find something.
  await expect(cloud.call('toString' as 'inbox', {})).rejects.toMatchObject({ code: 'INVALID' })
  // Read before signing out, to prove that there was a session to lose.
  const { data } = await anna.client.auth.getSession()
  await anna.client.auth.signOut({ scope: 'local' })
  await expect(cloud.call('capabilities', {})).rejects.toMatchObject({ code: 'UNAUTHORIZED' })
  expect(data.session).toBeTruthy()
})

test('a service that is away for a moment is told apart from a file that is closed to somebody', async () => {
  let answer = () => Promise.resolve(new Response('<html>', { status: 502 }))
  const vera = await register(service, 'vera')
  const near = createCloudClient({ backend: vera.client, fetch, origin: service.url })
  // Only the direct fetch is faked; getFile still goes through the real backend. The arrow looks
  // up `answer` at each request, so assigning it anew changes what this client meets.
  const far = createCloudClient({ backend: vera.client, fetch: () => answer(), origin: service.url })
  const file = { name: 'a.txt', file: new Blob(['a']) }
  const { file_id } = await near.upload(file, crypto.randomUUID())
  await expect(far.upload(file, crypto.randomUUID())).rejects.toThrow('Не удалось загрузить файл')
  await expect(far.download(file_id)).rejects.toMatchObject({ code: 'NETWORK' })
  answer = () => Promise.reject(new TypeError('Failed to fetch'))
  await expect(far.download(file_id)).rejects.toMatchObject({ code: 'NETWORK' })
  // A 403 gives undefined, while a 502 or a rejected fetch throws NETWORK.
  answer = () => Promise.resolve(new Response('{}', { status: 403 }))
  expect(await far.download(file_id)).toBeUndefined()
  expect(await (await near.download(file_id))!.bytes.text()).toBe('a')
})

test('the same change keeps its id until it has succeeded', async () => {
  const sent: (string | undefined)[] = []
  let fails = true
  const change = createChanges(async (_method, _params, id) => {
    sent.push(id)
    if (fails) throw new Error('lost')
    return {}
  })
  const mute = () => change('mute', { chat_id: 'a', muted: true }).catch(() => {})
  await mute()
  await mute()
  // Other params replace the one pending change, so the mute after it gets a new id although the
  // earlier one never succeeded. The last mute follows a success and gets another: four different
  // ids in five calls.
  await change('mute', { chat_id: 'a', muted: false }).catch(() => {})
  fails = false
  await mute()
  await mute()
  const [first, second, other, again, after] = sent
  expect(second).toBe(first)
  expect(new Set([first, other, again, after]).size).toBe(4)
})
