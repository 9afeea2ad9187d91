import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { BotUpdate } from '../../../supabase/functions/_cloud/contract.ts'
import { type Service, startService } from '../index.ts'
import { readKeys } from '../keys.ts'
import { ask, askAsBot, makeBot, type Visitor, visitor } from './cloudPeople.ts'

let directory: string
let service: Service
let anna: Visitor
let boris: Visitor
let bot: Awaited<ReturnType<typeof makeBot>>
let chat_id: string

/** Somebody's program, which hears updates by its own address. */
const program = { behaves: 'well', heard: [] as (BotUpdate & { secret: unknown })[], inside: 0 }
const server = createServer(async (request, response) => {
  if (request.url === '/inside') program.inside++
  const update = JSON.parse(await text(request)) as BotUpdate
  if (program.behaves === 'late') return
  if (program.behaves === 'elsewhere') response.writeHead(302, { Location: '/inside' })
  else if (program.behaves === 'wrong') response.writeHead(500)
  else program.heard.push({ ...update, secret: request.headers['x-webhook-secret'] })
  response.end()
})

beforeAll(async () => {
  vi.stubEnv('TALVEK_LOCAL_ADDRESSES', '1')
  const { timeout } = AbortSignal
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((wait) => timeout(wait === 10_000 ? 300 : wait))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  directory = await mkdtemp(join(tmpdir(), 'talvek-webhooks-'))
  service = await startService({ directory })
  ;[anna, boris] = await Promise.all([visitor(service, 'anna'), visitor(service, 'boris')])
  bot = await makeBot(anna, 'pushed_bot')
  ;({ id: chat_id } = await ask(boris, 'start', { bot_id: bot.id }))
})
afterAll(async () => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  server.closeAllConnections()
  server.close()
  await service.close()
  await rm(directory, { recursive: true })
})

const connect = (url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`) =>
  ask(anna, 'setWebhook', { bot_id: bot.id, url, secret_token: 'a-secret' })
const write = (text: string) => ask(boris, 'sendMessage', { chat_id, text, entities: [] })
const state = async () => (await ask(anna, 'bots.list', {}))[0]
const texts = () => program.heard.map((update) => ('message' in update ? update.message.text : update.type))

/** The clock's work, once the pause after a failure is over. */
async function later() {
  await service.query('update cloud.updates set next_attempt_at = now()')
  const { serviceKey } = await readKeys(directory)
  const headers = { apikey: serviceKey, Authorization: `Bearer ${serviceKey}` }
  await fetch(`${service.url}/functions/v1/cloud-webhooks`, { method: 'POST', headers })
}

test('a program with an address is told at once, of what it missed too', async () => {
  await write('До адреса')
  await connect()
  await vi.waitFor(() => expect(texts()).toEqual(['started', 'До адреса']))
  await write('После')
  await vi.waitFor(() => expect(program.heard.at(-1)).toMatchObject({ id: 3, secret: 'a-secret' }))
  await expect(askAsBot(service, bot.token, 'updates', {})).rejects.toMatchObject({ status: 409 })
  expect(await state()).toMatchObject({ delivery_mode: 'webhook', last_delivery_at: expect.any(String) })
})

test.each([
  ['late', { category: 'программа не ответила вовремя', status: 0 }],
  ['wrong', { category: 'программа ответила ошибкой', status: 500 }],
  ['elsewhere', { category: 'программа ответила ошибкой', status: 302 }],
])('a program that answers %s hears everything later, in order', async (behaves, last_error) => {
  program.heard = []
  program.behaves = behaves
  await write('Раз')
  await vi.waitFor(async () => expect(await state()).toMatchObject({ last_error }))
  await write('Два')
  program.behaves = 'well'
  await later()
  expect(texts()).toEqual(['Раз', 'Два'])
  expect(await state()).not.toHaveProperty('last_error')
  expect(program.inside).toBe(0)
})

test("an address that leads into somebody's own network is never reached, and given up after a day", async () => {
  vi.stubEnv('TALVEK_LOCAL_ADDRESSES', '')
  for (const url of ['http://shop.org/', 'https://127.0.0.1/', 'https://name:word@shop.org/', 'x'])
    await expect(connect(url)).rejects.toMatchObject({ code: 'INVALID' })
  await write('Внутрь')
  await connect('https://localhost/')
  const last_error = { category: 'адрес не открыт для всех', status: 0 }
  await vi.waitFor(async () => expect(await state()).toMatchObject({ last_error }))
  const waiting = () => service.query('select id from cloud.updates')
  expect(await waiting()).toHaveLength(1)
  await service.query(`update cloud.updates set created_at = now() - interval '25 hours'`)
  await later()
  expect(await waiting()).toEqual([])
})
