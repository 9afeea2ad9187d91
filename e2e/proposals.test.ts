// What agents would do elsewhere: somebody reads it, lets it happen, and the room sees what came of it.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { startGitHost } from '../supabase/functions/_services/testing/gitHost.ts'
import { startSshServer } from '../supabase/functions/_services/testing/sshServer.ts'
import { befriend, type Friendship } from './friend.ts'
import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

/**
 * Lets agents propose a server command and a repository change, and checks that neither happens
 * before somebody agrees. Setup starts the local model, SSH server and Git host, befriends two
 * people, and ties the friend's room to the friend's project. The connections are made by calling
 * the service as the friend, while the proposals are read and confirmed in the other person's
 * window. What really happened is read from the servers themselves: `server.ran` and the log of
 * the Git host.
 */
let model: Awaited<ReturnType<typeof startScriptedModel>>
let server: Awaited<ReturnType<typeof startSshServer>>
let host: Awaited<ReturnType<typeof startGitHost>>
let world: World
let people: Friendship
let page: Page
/** Of the friend's project, which the room belongs to. */
let place: { projectId: string; roomId: string }

beforeAll(async () => {
  ;[model, server, host] = await Promise.all([
    startScriptedModel(() => 'Готово'),
    startSshServer(),
    startGitHost({ 'src/shop.ts': 'export const open = 9\n' }),
  ])
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
    TALVEK_GITHUB_URL: host.url,
    TALVEK_GITHUB_CLIENT_ID: 'talvek',
    TALVEK_GITHUB_CLIENT_SECRET: 'secret',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  people = await befriend(world)
  page = people.anna.page
  const { id: roomId } = await people.friend.createAiRoom('Магазин', [people.annaId])
  const { data } = await client().from('ai_projects').insert({ name: 'Магазин' }).select('id').single()
  place = { projectId: data!.id as string, roomId }
  const link = { project_id: place.projectId, conversation_id: roomId, task: '', category: 'other' }
  // The level 'approval' goes with the room's link to the project. `throwOnError` makes a refused
  // insert stop the setup here; otherwise the error would merely be returned.
  await client()
    .from('ai_project_rooms')
    .insert({ ...link, autonomy_level: 'approval' })
    .throwOnError()
  const room = page
    .getByTestId('desktop-conversation-sidebar')
    .getByRole('button', { name: 'Магазин', exact: true })
  await room.waitFor()
  await page.waitForTimeout(500) // a press is meant for the chat that was seen there
  await room.click()
})
afterAll(async () => {
  // Each may be missing if the setup broke off. People leave first, then the world closes, and the
  // servers that it talks to go last.
  await people?.end()
  await world?.close()
  await Promise.all([server, host, model].map((one) => one?.close()))
})

/**
 * A function, because `people` is not there until the setup has run.
 */
const client = () => people.friend.person.environment.backend
/**
 * Adds the project and the room to each call. When a call fails, `data` is null and the error is
 * dropped here, so the caller stops at its destructuring.
 */
const invoke = async (name: string, body: object) =>
  (await client().functions.invoke(name, { body: { ...place, ...body } })).data

async function connectServer(): Promise<string> {
  const address = { host: '127.0.0.1', port: server.port }
  const { fingerprint } = await invoke('server-terminal', { action: 'fingerprint', ...address })
  // Saving repeats the fingerprint that was just fetched, as the trust that a person would give in
  // the window.
  const { connection } = await invoke('server-terminal', {
    ...address,
    action: 'save',
    name: 'Витрина',
    username: server.username,
    authType: 'password',
    credential: server.password,
    expectedFingerprint: fingerprint,
  })
  return connection.id
}

async function connectRepository(): Promise<string> {
  const { authorizationUrl } = await invoke('ai-connection-oauth', {
    action: 'start',
    connectionType: 'github-repository',
    connectionName: 'Сайт',
    resourceHint: { repository: 'anna/shop' },
  })
  const { searchParams: asked } = new URL(authorizationUrl)
  const answer = new URLSearchParams({ code: 'code of anna', state: asked.get('state')! })
  await fetch(`${asked.get('redirect_uri')}?${answer}`)
  // The reply to the redirect is not read, so the id comes from the database. The query goes by
  // type and status, not by name, which is enough while one repository is connected; with none the
  // destructuring throws.
  const [{ id }] = await world.service.query<{ id: string }>(
    `select id from ai_project_connections where connection_type = 'github-repository' and status = 'connected'`,
  )
  return id
}

const message = (text: string) => page.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })

async function ask(text: string) {
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).fill(text)
  await page.keyboard.press('Enter')
}

test('an agent proposes a command, somebody reads and runs it, and its output stands in the chat', async () => {
  const command = 'echo "Свободно 12 ГБ"; echo "DB_PASSWORD=tiger"'
  const explanation = 'Посмотрю, сколько места осталось на диске.'
  const input = { connectionId: await connectServer(), command, explanation }
  // The connection has to exist by now, because its id is part of the scripted call.
  model.say(() => ({ calls: [{ tool: 'server_command', input }] }))
  await ask('Хватит ли места на сервере?')
  const card = page.getByRole('region', { name: 'Витрина' })
  await card.getByText('сколько места осталось').waitFor()
  await takePicture(page, 'a command is proposed')
  // The proposal stands in the chat, but nothing like it has reached the server yet.
  expect(server.ran.join()).not.toContain('12 ГБ')

  await card.getByRole('button', { name: 'Проверить команду' }).click()
  const sheet = page.getByRole('dialog')
  await sheet.getByText('Свободно 12 ГБ').waitFor()
  await takePicture(page, 'somebody reads it')
  await sheet.getByRole('button', { name: 'Выполнить' }).click()

  const output = message('Свободно 12 ГБ')
  await output.waitFor()
  await takePicture(page, 'its output')
  // The command prints a password on purpose: its output goes to the chat, the value must not.
  expect(await output.textContent()).not.toContain('tiger')
  await card.waitFor({ state: 'detached' })
  await page.reload()
  await output.waitFor()
  // After a reload the page knows just what was stored: the proposal is settled and the output is
  // there once.
  expect([await card.count(), await output.count()]).toEqual([0, 1])
  expect(server.ran.filter((one) => one.includes('12 ГБ'))).toHaveLength(1)
})

test('an agent proposes a change of a repository, and it is committed once somebody agrees', async () => {
  // `find` has to occur in the file that the host was started with: 'open = 9' turns into 'open =
  // 8', and the card shows the whole new line with a plus.
  const edits = [{ path: 'src/shop.ts', find: 'open = 9', text: 'open = 8' }]
  const input = { connectionId: await connectRepository(), edits, summary: 'Открываемся в восемь' }
  model.say(() => ({ calls: [{ tool: 'repository_commit', input }] }))
  await ask('Открывайте магазин на час раньше')
  const card = page.getByRole('region', { name: 'Сайт' })
  await card.getByText('+export const open = 8').waitFor()
  await takePicture(page, 'a change is proposed')
  await card.getByRole('button', { name: 'Подготовить исправление' }).click()
  const agree = page.getByRole('dialog').getByRole('button', { name: 'Commit и push в master' })
  await agree.waitFor()
  await takePicture(page, 'somebody agrees to the change')
  // The subject of the latest commit is still the one from before. The first button has merely
  // opened the dialog; the commit waits for the second.
  expect(host.see('log', '--format=%s', '-1')).toBe('x')

  await agree.click()
  await message('Изменения отправлены в master').waitFor()
  await card.waitFor({ state: 'detached' })
  // The agent's summary has become the commit's subject.
  expect(host.see('log', '--format=%s', '-1')).toBe('Открываемся в восемь')
  await takePicture(page, 'the change is made')
})
