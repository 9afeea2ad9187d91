import { afterAll, beforeAll, expect, test } from 'vitest'
import { startScriptedModel } from '../../../supabase/functions/_brain/testing/model.ts'
import type { AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'
import { startSshServer } from '../../../supabase/functions/_services/testing/sshServer.ts'
import type {
  PreparedServerCommand,
  ServerCommandResult,
  ServerConnection,
} from '../../../supabase/functions/_brain/rules/services.ts'
import { type Service, startService } from '../index.ts'
import { done, type Person, register } from './person.ts'
import { aiRoom } from './aiRoom.ts'

let service: Service
let anna: Person
let place: Awaited<ReturnType<typeof aiRoom>>
let server: Awaited<ReturnType<typeof startSshServer>>
let saved: ServerConnection

type Answer = { error?: string; connection: ServerConnection; connections: ServerConnection[] } & {
  fingerprint: string
}
const ask = <T = Answer>(who: Pick<Person, 'client'>, body: object) =>
  done(who.client.functions.invoke<T & { error?: string }>('server-terminal', { body }))

const input = (more: object = {}) => ({
  action: 'save',
  projectId: place.project,
  name: 'Магазин',
  host: '127.0.0.1',
  port: server.port,
  username: server.username,
  authType: 'password',
  credential: server.password,
  ...more,
})

beforeAll(async () => {
  process.env['TALVEK_LOCAL_ADDRESSES'] = '1'
  ;[service, server] = await Promise.all([startService(), startSshServer()])
  anna = await register(service, 'anna')
  place = await aiRoom(service, anna, [])
  const { fingerprint } = await ask(anna, { action: 'fingerprint', host: '127.0.0.1', port: server.port })
  const answer = await ask(anna, input({ expectedFingerprint: fingerprint }))
  expect(answer.error).toBeUndefined()
  saved = answer.connection
})
afterAll(async () => {
  await service.close()
  await server.close()
})

const prepare = (who: Person, command: string, conversationId?: string) =>
  ask<PreparedServerCommand>(who, { action: 'prepare', connectionId: saved.id, command, conversationId })
const execute = (who: Person, { confirmationToken }: PreparedServerCommand) =>
  ask<ServerCommandResult>(who, { action: 'execute', confirmationToken })

test('a server is kept once it let somebody in, and its password is told to nobody', async () => {
  const { fingerprint } = await ask(anna, { action: 'fingerprint', host: '127.0.0.1', port: server.port })
  const key = { authType: 'private_key', credential: server.privateKey, expectedFingerprint: fingerprint }
  const cases: [object, RegExp][] = [
    [{ expectedFingerprint: 'SHA256:another' }, /другой ключ/],
    [{ expectedFingerprint: fingerprint, credential: 'a guess' }, /не принял/],
    [{ ...key, passphrase: 'not this' }, /не читается/],
    [{ expectedFingerprint: fingerprint, port: 1 }, /не отвечает/],
    [{ expectedFingerprint: fingerprint, host: 'localhost' }, /названием уже есть/],
  ]
  for (const [more, error] of cases) {
    expect([more, (await ask(anna, input(more))).error]).toEqual([more, expect.stringMatching(error)])
  }
  const own = await ask(anna, input({ ...key, passphrase: 'слово', projectId: undefined }))
  expect(own).toMatchObject({
    connection: { name: 'Магазин', authType: 'private_key', workingDirectory: '/' },
  })
  const { connections } = await ask(anna, { action: 'list', projectId: place.project })
  expect(connections).toEqual([saved])
  const rows = await service.query(
    'select c.*, s.* from ai_project_connections c join private.ai_secrets s on s.connection_id = c.id',
  )
  expect(rows).toHaveLength(2)
  expect(JSON.stringify(rows)).not.toContain(server.password)
})

test('whoever never heard that a server was connected gets it by trying again, with what they type now', async () => {
  const { fingerprint: expectedFingerprint } = await ask(anna, {
    action: 'fingerprint',
    host: '127.0.0.1',
    port: server.port,
  })
  const sealed = () =>
    service.query('select sealed from private.ai_secrets where connection_id = $1', [saved.id])
  const before = await sealed()
  const key = { authType: 'private_key', credential: server.privateKey, passphrase: 'слово' }
  const again = await ask(anna, input({ ...key, expectedFingerprint }))
  expect(again).toMatchObject({ connection: { id: saved.id, authType: 'private_key' } })
  expect(await sealed()).not.toEqual(before)

  const boris = await register(service, 'boris')
  const set = (column: string, value: unknown) =>
    service.query(`update ai_project_connections set ${column} = $2 where id = $1`, [saved.id, value])
  await set('connected_by', boris.id)
  expect((await ask(anna, input({ expectedFingerprint }))).error).toMatch(/названием уже есть/)
  await set('connected_by', anna.id)
  await set('created_at', new Date(Date.now() - 3_600_000))
  expect((await ask(anna, input({ expectedFingerprint }))).error).toMatch(/названием уже есть/)
})

test('a command runs once, after it was read, where the last one ended', async () => {
  const prepared = await prepare(anna, 'cd /tmp && echo готово && echo беда >&2 && exit 3')
  expect(prepared).toMatchObject({ risk: 'elevated', connection: { name: 'Магазин' } })
  server.ran.length = 0
  const result = await execute(anna, prepared)
  expect(result).toMatchObject({
    status: 'failed',
    exitCode: 3,
    stdout: 'готово\n',
    stderr: 'беда\n',
    workingDirectory: '/tmp',
    truncated: false,
  })
  // the same click again, as after a lost answer
  expect(await execute(anna, prepared)).toEqual(result)
  expect(server.ran).toHaveLength(1)
  expect(await execute(anna, await prepare(anna, 'pwd; seq 100000'))).toMatchObject({
    status: 'succeeded',
    stdout: expect.stringMatching(/^\/tmp\n1\n/),
    truncated: true,
  })
})

test('a command runs where it was shown, also when others have moved on meanwhile, or not at all', async () => {
  const folder = (await prepare(anna, 'pwd')).connection.workingDirectory
  const prepared = await prepare(anna, 'pwd')
  await execute(anna, await prepare(anna, 'cd /usr'))
  expect(await execute(anna, prepared)).toMatchObject({ stdout: `${folder}\n` })

  const late = await prepare(anna, 'pwd')
  const set = (host: string) =>
    service.query(`update ai_project_connections set settings = settings || $2 where id = $1`, [
      saved.id,
      JSON.stringify({ host }),
    ])
  await set('localhost')
  expect((await execute(anna, late)).error).toMatch(/сменили/)
  await set('127.0.0.1')
})

test('a command whose end nobody saw is uncertain, and never offered again', async () => {
  const prepared = await prepare(anna, 'echo начало; exec sleep 9')
  const running = execute(anna, prepared)
  await expect.poll(() => server.ran.at(-1)).toContain('начало')
  server.drop()
  expect(await running).toMatchObject({ status: 'uncertain', exitCode: null })
})

test("nobody looks into the service's own network", async () => {
  delete process.env['TALVEK_LOCAL_ADDRESSES']
  for (const host of ['127.0.0.1', 'localhost', '169.254.169.254']) {
    expect((await ask(anna, { action: 'fingerprint', host, port: server.port })).error).toMatch(
      /в интернете нет/,
    )
  }
  process.env['TALVEK_LOCAL_ADDRESSES'] = '1'
})

test('the agents of its project’s rooms propose a command until its output stands in the chat', async () => {
  const model = await startScriptedModel(() => ({
    calls: [{ tool: 'server_command', input: { connectionId: saved.id, command: 'ls', explanation: '' } }],
  }))
  Object.assign(process.env, { TALVEK_AI_URL: model.url, TALVEK_AI_MODELS: 'small' })
  const about = { conversationId: place.room, prompt: 'Что на сервере?', requestKey: 'look' }
  const read = () => done(anna.client.functions.invoke<AiRunResult>('ai-agent-run', { body: about }))
  const { runtime, terminalAction } = await read()
  expect(terminalAction).toMatchObject({ command: 'ls', connectionId: saved.id })
  await service.query('insert into private.ai_deliveries values ($1, $2, gen_random_uuid())', [
    place.room,
    runtime!.taskId,
  ])
  expect(await read()).not.toHaveProperty('terminalAction')
  await model.close()
})

test('what an agent proposed runs once, at whichever computer somebody agrees', async () => {
  const proposed = () =>
    ask<PreparedServerCommand>(anna, {
      action: 'prepare',
      connectionId: saved.id,
      command: 'echo раз',
      taskId: 'task',
    })
  server.ran.length = 0
  const [here, there] = [await proposed(), await proposed()]
  expect((await execute(anna, here)).error).toMatch(/устарело/)
  expect(await execute(anna, there)).toMatchObject({ status: 'succeeded' })
  // whoever has not heard of its end is told again
  expect(await execute(anna, await proposed())).toMatchObject({ status: 'succeeded' })
  // a day later only that it was done is known
  await service.query('update private.ai_errands set result = null where proposal is not null')
  expect((await execute(anna, await proposed())).error).toMatch(/уже выполнено/)
  expect(server.ran).toHaveLength(1)
})

test('a server that turned into another one gets neither password nor command', async () => {
  const prepared = await prepare(anna, 'ls')
  const { port } = server
  await server.close()
  const other = await startSshServer({ port })
  expect((await execute(anna, prepared)).error).toMatch(/другой ключ/)
  expect(other.ran).toEqual([])
  server = other
})
