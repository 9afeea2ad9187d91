import { afterAll, beforeAll, expect, test } from 'vitest'
import type { AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'
import { startScriptedModel } from '../../../supabase/functions/_brain/testing/model.ts'
import { withClone } from '../../../supabase/functions/_services/repositories/clone.ts'
import { startGitHost } from '../../../supabase/functions/_services/testing/gitHost.ts'
import { type Service, startService } from '../index.ts'
import { aiRoom } from './aiRoom.ts'
import { done, type Person, refusal, register } from './person.ts'

let service: Service
let anna: Person
let place: Awaited<ReturnType<typeof aiRoom>>
let host: Awaited<ReturnType<typeof startGitHost>>
let connection: string
let model: Awaited<ReturnType<typeof startScriptedModel>>

const SHOP = 'export const open = 9\nexport const close = 18\n'

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  Object.assign(process.env, { TALVEK_AI_URL: model.url, TALVEK_AI_MODELS: 'small' })
  host = await startGitHost({ 'src/shop.ts': SHOP, 'src/old.ts': 'x\n', README: 'Магазин\n' })
  service = await startService()
  anna = await register(service, 'anna')
  place = await aiRoom(service, anna, [])
})
afterAll(async () => {
  await service.close()
  await host.close()
  await model.close()
})

const signIn = (body: object) =>
  anna.client.functions.invoke<{ authorizationUrl: string; status: string }>('ai-connection-oauth', { body })
const start = (repository = 'anna/shop', more: object = {}) =>
  signIn({
    action: 'start',
    projectId: place.project,
    roomId: place.room,
    connectionType: 'github-repository',
    connectionName: 'Сайт',
    resourceHint: { repository },
    ...more,
  })
/** What the browser does, with the code that the host has given it. */
async function comeBack(authorizationUrl: string, answer: Record<string, string>) {
  const asked = new URL(authorizationUrl).searchParams
  const query = new URLSearchParams({ ...answer, state: asked.get('state')! })
  const page = await fetch(`${asked.get('redirect_uri')}?${query}`)
  return {
    page: await page.text(),
    outcome: await done(signIn({ action: 'status', state: asked.get('state') })),
  }
}

test('a repository is connected by signing in at its host, which comes back to the service', async () => {
  expect(await refusal(start())).toMatchObject({ status: 400, error: 'OAUTH_NOT_CONFIGURED' })
  Object.assign(process.env, {
    TALVEK_GITHUB_URL: host.url,
    TALVEK_GITHUB_CLIENT_ID: 'talvek',
    TALVEK_GITHUB_CLIENT_SECRET: 'secret',
  })
  expect(await refusal(start('shop'))).toMatchObject({ error: 'GITHUB_REPOSITORY_SELECTION_REQUIRED' })
  const cases: [string, Record<string, string>, string][] = [
    ['anna/shop', { error: 'access_denied' }, 'OAUTH_CANCELLED'],
    ['anna/shop', { code: 'a guess' }, 'GITHUB_SIGN_IN_REFUSED'],
    ['boris/shop', { code: 'code of anna' }, 'GITHUB_REPOSITORY_NOT_AVAILABLE'],
  ]
  for (const [repository, answer, code] of cases) {
    const { authorizationUrl } = await done(start(repository))
    expect((await comeBack(authorizationUrl, answer)).outcome).toEqual({ status: 'error', code })
  }
  const { authorizationUrl } = await done(start(`${host.url}/anna/shop.git`))
  const state = new URL(authorizationUrl).searchParams.get('state')
  expect(await done(signIn({ action: 'status', state }))).toEqual({ status: 'pending' })
  const { page, outcome } = await comeBack(authorizationUrl, { code: 'code of anna' })
  expect(outcome).toEqual({ status: 'success' })
  expect(page).toContain('Вернитесь в Talvek')
  const rows = await service.query<{ id: string }>(
    `select c.id, display_name, permission_mode from ai_project_connections c
    join ai_room_connection_grants on connection_id = c.id where c.status = 'connected'`,
  )
  expect(rows).toEqual([
    { id: expect.any(String), display_name: 'GitHub · Сайт', permission_mode: 'approval' },
  ])
  connection = rows[0].id
})

test('a repository is there for a room whose plan needs it, wherever somebody connects it', async () => {
  async function givenTo(connectionName: string) {
    const { authorizationUrl } = await done(start('anna/shop', { connectionName, roomId: undefined }))
    await comeBack(authorizationUrl, { code: 'code of anna' })
    return service.query(
      `select conversation_id as room from ai_project_connections c
      left join ai_room_connection_grants on connection_id = c.id where c.display_name = $1`,
      [`GitHub · ${connectionName}`],
    )
  }
  expect(await givenTo('Первый')).toEqual([{ room: null }])
  await service.query(
    `with plan as (insert into ai_room_workflows (conversation_id, version, title, goal, description, status)
      values ($1, 1, '', '', '', 'active') returning id)
    insert into ai_room_workflow_steps (id, workflow_id, step_key, position, title, objective, connection_types,
      risk_level, approval_policy, waiting_mode)
    select gen_random_uuid(), id, 'a', 0, '', '', '{github-repository}', 'low', 'none', 'none' from plan`,
    [place.room],
  )
  expect(await givenTo('Второй')).toEqual([{ room: place.room }])
  await service.query('delete from ai_room_workflows')
  await service.query('delete from ai_project_connections where id <> $1', [connection])
})

const call = <T extends object>(action: string, body: object) =>
  anna.client.functions.invoke<T>('ai-developer-action', {
    body: { action, projectId: place.project, roomId: place.room, connectionId: connection, ...body },
  })
const prepare = (unifiedDiff: string, ...paths: string[]) =>
  call<{ draft: { id: string; targetBranch: string; baseSha: string } }>('prepare', {
    baseSha: '0'.repeat(40),
    files: paths.map((path) => ({ path })),
    unifiedDiff,
    summary: 'Открываемся раньше',
  })
const execute = (draftId: string) =>
  call<{ commitSha: string }>('execute', { draftId, message: 'Открываемся раньше' })

const earlier = (from: number, to: number) =>
  `--- a/src/shop.ts\n+++ b/src/shop.ts\n@@ -1 +1 @@\n-export const open = ${from}\n+export const open = ${to}\n`
const made = (path: string, line = 'new') => `--- /dev/null\n+++ b/${path}\n@@ -0,0 +1 @@\n+${line}\n`
const removed = '--- a/src/old.ts\n+++ /dev/null\n@@ -1 +0,0 @@\n-x\n'

test('a change is tried, and committed once after somebody has agreed', async () => {
  const paths = ['src/shop.ts', 'docs/hours/new.md', 'src/old.ts']
  const { draft } = await done(prepare(earlier(9, 8) + made('docs/hours/new.md') + removed, ...paths))
  expect(draft).toMatchObject({ targetBranch: 'master', baseSha: host.see('rev-parse', 'HEAD') })
  const answer = await done(execute(draft.id))
  expect(answer).toMatchObject({ ok: true, branch: 'master', commitSha: host.see('rev-parse', 'HEAD') })
  expect(await done(execute(draft.id))).toEqual(answer)
  expect(host.see('log', '--format=%s|%an|%ae', '-2')).toBe(
    'Открываемся раньше|Анна|7+anna@users.noreply.github.com\nx|Анна|anna@example.org',
  )
  expect(host.see('show', '--stat=80', '--format=')).toMatch(
    /docs\/hours\/new.md .*src\/old.ts .*src\/shop.ts .*3 files/s,
  )
  expect(host.see('ls-files').split('\n')).toEqual(['README', 'docs/hours/new.md', 'src/shop.ts'])
})

test.each<[string, string, string[], RegExp]>([
  ['does not fit', earlier(9, 7), ['src/shop.ts'], /не подходят/],
  ['names too little', earlier(8, 7) + made('x'), ['src/shop.ts'], /«x» меняется/],
  ['names too much', earlier(8, 7), ['src/shop.ts', 'README'], /«README» назван/],
  ['leaves the folder', made('../x'), ['../x'], /не меняют/],
  ['changes secrets', made('api/.env'), ['api/.env'], /не меняют/],
  ['changes what opens a registry', made('api/.npmrc'), ['api/.npmrc'], /не меняют/],
  ['changes what runs by itself', made('.github/workflows/x.yml'), ['.github/workflows/x.yml'], /не меняют/],
  ['holds a key', made('x', '-----BEGIN PRIVATE KEY-----'), ['x'], /закрытый ключ/],
  ['makes a file that is there', made('README'), ['README'], /не подходят/],
  ['is none', 'Поменять часы', ['README'], /не удалось прочитать/],
])('a change that %s is refused', async (_, diff, paths, error) => {
  expect(await refusal(prepare(diff, ...paths))).toMatchObject({ error: expect.stringMatching(error) })
})

test('an agent reads the files and proposes a change that fits', async () => {
  const read = { connectionId: connection, paths: ['src/shop.ts', 'api/.env'] }
  const change = (find: string) => ({
    connectionId: connection,
    edits: [
      { path: 'src/shop.ts', find, text: 'close = 20' },
      { path: 'src/night.ts', text: 'export {}\n' },
      { path: 'docs/hours/new.md', remove: true },
    ],
    summary: 'Открыты дольше',
  })
  const steps = [
    { tool: 'repository_read', input: read },
    { tool: 'repository_commit', input: change('close = 19') },
    { tool: 'repository_commit', input: change('close = 18') },
  ]
  model.asked.length = 0 // the service has asked it whether it is there
  model.say((_, nth) => ({ calls: [steps[nth - 1]] }))
  const body = { conversationId: place.room, prompt: 'Закрываемся в 20', requestKey: 'x', locale: 'ru' }
  const answer = await done(anna.client.functions.invoke<AiRunResult>('ai-agent-run', { body }))
  const [file, found] = model.asked.slice(1).map(({ messages }) => messages.at(-1)!.content)
  expect(file).toContain('export const close = 18\n\n</file>')
  expect(file).toContain('closed to agents')
  expect(found).toBe('The text to find stands 0 times in "src/shop.ts", not once.')
  const { unifiedDiff, files, summary } = answer.developerAction!
  expect(summary).toBe('Открыты дольше')
  const { draft } = await done(prepare(unifiedDiff, ...files.map(({ path }) => path)))
  await done(execute(draft.id))
  expect(host.see('show', 'HEAD:src/shop.ts')).toBe('export const open = 8\nexport const close = 20')
  expect(host.see('ls-files').split('\n')).toEqual(['README', 'src/night.ts', 'src/shop.ts'])
})

test('what somebody else has changed meanwhile stays, and a lost answer loses no commit', async () => {
  const first = await done(prepare(earlier(8, 7), 'src/shop.ts'))
  await host.write({ README: 'Лавка\n' })
  expect(await refusal(execute(first.draft.id))).toMatchObject({ status: 409 })
  const second = await done(prepare(earlier(8, 7), 'src/shop.ts'))
  host.state.losesAnswers = true
  const { commitSha } = await done(execute(second.draft.id))
  expect(host.see('rev-parse', 'HEAD')).toBe(commitSha)
  expect(host.see('show', 'HEAD:README')).toBe('Лавка')
})

test('keys that end are renewed; without a good one the repository waits to be connected anew', async () => {
  const status = async () => {
    const rows = await service.query<{ status: string }>(
      'select status from ai_project_connections where id = $1',
      [connection],
    )
    return rows[0].status
  }
  const connectAgain = async () => {
    const { authorizationUrl } = await done(start())
    expect((await comeBack(authorizationUrl, { code: 'code of anna' })).outcome).toEqual({
      status: 'success',
    })
  }
  host.state.endsIn = 10
  await connectAgain()
  Object.assign(host.state, { key: 'next key', endsIn: undefined })
  await done(prepare(made('x'), 'x'))
  host.state.key = 'another key'
  expect(await refusal(prepare(made('x'), 'x'))).toMatchObject({ error: expect.stringMatching(/заново/) })
  expect(await status()).toBe('expired')
  await connectAgain()
  expect(await status()).toBe('connected')
})

test('a repository that would fill the service is left alone', async () => {
  const remote = { url: `${host.url}/anna/shop.git`, token: host.state.key }
  await expect(withClone(remote, async () => {}, 500)).rejects.toThrow('слишком большой')
})
