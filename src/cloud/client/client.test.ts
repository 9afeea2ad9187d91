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
  await expect(cloud.call('toString' as 'inbox', {})).rejects.toMatchObject({ code: 'INVALID' })
  const { data } = await anna.client.auth.getSession()
  await anna.client.auth.signOut({ scope: 'local' })
  await expect(cloud.call('capabilities', {})).rejects.toMatchObject({ code: 'UNAUTHORIZED' })
  expect(data.session).toBeTruthy()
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
  await change('mute', { chat_id: 'a', muted: false }).catch(() => {})
  fails = false
  await mute()
  await mute()
  const [first, second, other, again, after] = sent
  expect(second).toBe(first)
  expect(new Set([first, other, again, after]).size).toBe(4)
})
