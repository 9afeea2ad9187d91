// What agents would do elsewhere: somebody reads it, lets it happen, and the room sees what came of it.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { startSshServer } from '../supabase/functions/_services/testing/sshServer.ts'
import { befriend, type Friendship } from './friend.ts'
import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

let model: Awaited<ReturnType<typeof startScriptedModel>>
let server: Awaited<ReturnType<typeof startSshServer>>
let world: World
let people: Friendship
let page: Page
let connectionId: string

beforeAll(async () => {
  ;[model, server] = await Promise.all([startScriptedModel(() => 'Готово'), startSshServer()])
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  people = await befriend(world)
  page = people.anna.page
  connectionId = await connectServer(await people.friend.createAiRoom('Магазин', [people.annaId]))
  await page
    .getByTestId('desktop-conversation-sidebar')
    .getByRole('button', { name: 'Магазин', exact: true })
    .click()
})
afterAll(async () => {
  await people?.end()
  await world?.close()
  await server?.close()
  await model?.close()
})

/** The friend's project has a server, and the room may use it. */
async function connectServer({ id: room }: { id: string }) {
  const { backend: client } = people.friend.person.environment
  const ask = async (action: string, body: object) => {
    const address = { host: '127.0.0.1', port: server.port }
    const { data } = await client.functions.invoke('server-terminal', {
      body: { action, ...address, ...body },
    })
    return data
  }
  const { data: project } = await client.from('ai_projects').insert({ name: 'Магазин' }).select('id').single()
  const { fingerprint: expectedFingerprint } = await ask('fingerprint', {})
  const { connection } = await ask('save', {
    projectId: project!.id,
    name: 'Витрина',
    username: server.username,
    authType: 'password',
    credential: server.password,
    expectedFingerprint,
  })
  await client
    .from('ai_project_rooms')
    .insert({
      project_id: project!.id,
      conversation_id: room,
      task: '',
      category: 'other',
      autonomy_level: 'approval',
    })
    .throwOnError()
  await client
    .from('ai_room_connection_grants')
    .upsert({
      conversation_id: room,
      connection_id: connection.id,
      permission_mode: 'approval',
      granted_by: people.friend.userId,
    })
    .throwOnError()
  return connection.id as string
}

const message = (text: string) => page.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })

async function ask(text: string) {
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).fill(text)
  await page.keyboard.press('Enter')
}

test('an agent proposes a command, somebody reads and runs it, and its output stands in the chat', async () => {
  const command = 'echo "Свободно 12 ГБ"; echo "DB_PASSWORD=tiger"'
  const input = { connectionId, command, explanation: 'Посмотрю, сколько места осталось на диске.' }
  model.say(() => ({ calls: [{ tool: 'server_command', input }] }))
  await ask('Хватит ли места на сервере?')
  const card = page.getByRole('region', { name: 'Витрина' })
  await card.getByText('сколько места осталось').waitFor()
  await takePicture(page, 'a command is proposed')
  expect(server.ran.join()).not.toContain('12 ГБ')

  await card.getByRole('button', { name: 'Проверить команду' }).click()
  const sheet = page.getByRole('dialog')
  await sheet.getByText('Свободно 12 ГБ').waitFor()
  await takePicture(page, 'somebody reads it')
  await sheet.getByRole('button', { name: 'Выполнить' }).click()

  const output = message('Свободно 12 ГБ')
  await output.waitFor()
  await takePicture(page, 'its output')
  expect(await output.textContent()).not.toContain('tiger')
  await card.waitFor({ state: 'detached' })
  await page.reload()
  await output.waitFor()
  expect([await card.count(), await output.count()]).toEqual([0, 1])
  expect(server.ran.filter((one) => one.includes('12 ГБ'))).toHaveLength(1)
})
