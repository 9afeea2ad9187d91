// A room with agents: somebody writes there as in any chat, and gets an answer, a question or a plan.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { befriend, type Friendship } from './friend.ts'
import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

let model: Awaited<ReturnType<typeof startScriptedModel>>
let world: World
let people: Friendship
let page: Page
let hasBrokenOff = false

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  people = await befriend(world)
  page = people.anna.page
  await field().waitFor() // the first chat has opened by itself
  await page.getByRole('button', { name: 'Создать', exact: true }).click()
  await page.getByRole('button', { name: 'Комната с AI-агентами' }).click()
  await page.getByRole('textbox', { name: 'НАЗВАНИЕ КОМНАТЫ' }).fill('Осенняя коллекция')
  await page.getByRole('button', { name: 'Создать AI-комнату' }).click()
  await message('Опишите задачу').waitFor()
})
afterAll(async () => {
  await people?.end()
  await world?.close()
  await model?.close()
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const field = () => page.getByRole('textbox', { name: 'Сообщение', exact: true })
const message = (text: string) => page.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })

async function write(text: string) {
  await field().fill(text)
  await page.keyboard.press('Enter')
  await message(text).waitFor()
}

test('what somebody writes is answered by the Brain, which is seen at work until then', async () => {
  model.say(() => ({ text: 'Весной больше всего заказов принесло **письмо**.', after: 1_500 }))
  await write('Что весной приносило заказы?')
  const row = page.getByRole('status').filter({ hasText: 'Talvek Brain' })
  await row.waitFor()
  const answer = message('Весной больше всего заказов принесло письмо.')
  await answer.waitFor()
  expect(await answer.textContent()).toContain('LLM · small')
  await row.waitFor({ state: 'detached' })
  expect(await answer.count()).toBe(1)
  expect(await page.getByRole('feed').textContent()).not.toContain('работает над задачей')
})

test('a question is answered by a press on an option, and the answer stands in the chat, too', async () => {
  const options = [{ label: 'Всем подписчикам' }, { label: 'Покупателям', recommended: true }]
  model.say(({ messages }) =>
    messages.at(-1)!.role === 'tool'
      ? `Пишу: ${JSON.stringify(messages.at(-1)!.content).includes('Покупателям') ? 'покупателям' : 'никому'}.`
      : { calls: [{ tool: 'ask', input: { questions: [{ question: 'Кому отправить письмо?', options }] } }] },
  )
  await write('Подготовьте письмо')
  const card = page.getByRole('region', { name: 'Кому отправить письмо?' })
  const chats = page.getByTestId('desktop-conversation-sidebar')
  await chats.getByText('Brain · Нужен ваш ответ · 1').waitFor()
  await takePicture(page, 'the list of chats tells of a question')
  await card.getByRole('button', { name: 'Покупателям' }).click()
  await card.waitFor({ state: 'detached' })
  await message('Покупателям').first().waitFor()
  await message('Пишу: покупателям.').waitFor()
})

test('a task gets another goal, and goes on once its new plan is agreed to', async () => {
  const room = new URL(page.url()).pathname.split('/').at(-1)
  await world.service.query(
    `insert into public.ai_room_agent_installations (conversation_id, template_id, installed_by, autonomy_level)
     values ($1, 'ruvo-core-021', $2, 'approval')`,
    [room, people.annaId],
  )
  const steps = [{ title: 'Написать', objective: 'Письмо', agentId: 'ruvo-brain', tools: [] }]
  model.say(({ said }) => {
    if (said.includes('Your step')) return 'Черновик'
    if (said.includes('Черновик')) return 'Готово: письмо и две темы.'
    return said.includes('темы на выбор')
      ? { calls: [{ tool: 'plan', input: { summary: 'Письмо и две темы', steps } }] }
      : { calls: [{ tool: 'ask', input: { questions: [{ question: 'О чём?', options: [] }] } }] }
  })
  await write('Напишите письмо')
  await page.getByRole('region', { name: 'О чём?' }).waitFor()
  await page.getByRole('button', { name: 'Действия с чатом' }).click()
  await page.getByRole('button', { name: 'История задач' }).click()
  await page.getByRole('button', { name: 'Изменить задание' }).first().click()
  await page.getByRole('dialog').getByRole('textbox').fill('Письмо и две темы на выбор')
  await page.getByRole('dialog').getByRole('button', { name: 'Сохранить' }).click()
  await page.getByRole('button', { name: 'Подтвердить план' }).click()
  await message('Готово: письмо и две темы.').waitFor()
})
