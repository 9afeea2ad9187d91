import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { AiRunRequest, AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'
import { startScriptedModel } from '../../../supabase/functions/_brain/testing/model.ts'
import { type Service, startService } from '../index.ts'
import { connect, done, register, signIn } from './person.ts'

// The service is closed while its agents are at work, and started again.
let directory: string
let service: Service
let model: Awaited<ReturnType<typeof startScriptedModel>>
let room: string
let anna: ReturnType<typeof connect>
/** A page that answers nobody, and tells who asks. */
const page = createServer(() => opened.resolve())
let opened = Promise.withResolvers<void>()

const restart = async () => {
  await service?.close()
  service = await startService({ directory })
  anna = connect(service)
}
const ask = (body: Partial<AiRunRequest>) =>
  done(
    anna.functions.invoke<AiRunResult>('ai-agent-run', {
      body: { conversationId: room, prompt: '', locale: 'ru', ...body },
    }),
  )

beforeAll(async () => {
  directory = await mkdtemp(join(tmpdir(), 'talvek-'))
  model = await startScriptedModel(() => 'Готово')
  await new Promise<void>((resolve) => page.listen(0, '127.0.0.1', resolve))
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  await restart()
  const person = await register(service, 'anna')
  anna = person.client
  const title = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  room = await done(anna.rpc('create_group', { member_ids: [], ...title }))
  await service.query('insert into public.ai_rooms (conversation_id) values ($1)', [room])
})
afterAll(async () => {
  await service.close()
  await model.close()
  page.closeAllConnections()
  page.close()
  await rm(directory, { recursive: true })
})

test('a task that was thinking goes on after a restart', async () => {
  const asked = Promise.withResolvers<void>()
  let isLate = true
  model.say(({ said }) => {
    if (!said.includes('Подумай') || !isLate) return 'Вот ответ'
    isLate = false
    asked.resolve()
    return { text: 'Поздно', after: 60_000 }
  })
  const requestKey = crypto.randomUUID()
  void ask({ prompt: 'Подумай', requestKey }).catch(() => {})
  await asked.promise
  await restart()
  await signIn(anna, 'anna')
  await ask({ runtimeDecision: 'poll', requestKey })
  await expect
    .poll(() => ask({ runtimeDecision: 'poll', requestKey }))
    .toMatchObject({ finalAnswer: 'Вот ответ' })
})

test.each([
  ['write', 'uncertain'],
  ['read', 'partial'],
])('a tool that was cut off: to %s ends as %s', async (operation, status) => {
  await service.query(`update private.ai_tools set operation = $1 where key = 'web.read'`, [operation])
  await done(
    anna.rpc('set_ai_room_autonomy', { target_conversation_id: room, target_autonomy: 'autonomous' }),
  )
  opened = Promise.withResolvers()
  const url = `http://127.0.0.1:${(page.address() as AddressInfo).port}/${operation}`
  model.say(({ messages }) =>
    messages.at(-1)!.role === 'tool' ? 'Прочитано' : { calls: [{ tool: 'web_read', input: { url } }] },
  )
  const requestKey = crypto.randomUUID()
  void ask({ prompt: `Открой ${url}`, requestKey }).catch(() => {})
  await opened.promise
  await restart()
  await signIn(anna, 'anna')
  page.closeAllConnections()
  opened = Promise.withResolvers()
  void opened.promise.then(() => page.closeAllConnections())
  await ask({ runtimeDecision: 'poll', requestKey })
  await expect
    .poll(async () => (await ask({ runtimeDecision: 'poll', requestKey })).runtime!.status)
    .toBe(status)
})
