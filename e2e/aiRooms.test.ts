// Rooms with agents: somebody who has never had one makes it, and looks after it.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * The tests tell one story and share this model, world and page. Each begins on the screen where
 * the one before stopped: the second opens the actions of the room the first made, and the last
 * steps back from the Brain screen on which the third ends. So none can run alone or change
 * places.
 */
let model: Awaited<ReturnType<typeof startScriptedModel>>
let world: World
let anna: Awaited<ReturnType<World['openPerson']>>
let page: Page

// The order matters: the model's address exists only once it has started, and the environment is
// filled before openWorld, so that whatever the world starts can find it there.
beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  await open()
  await register(page, { login: 'anna2026', password: 'anna-password', name: 'Анна' })
})
afterAll(async () => {
  // If beforeAll fails halfway, one or both of these are still undefined. The question marks let
  // the rest be closed without a second error that hides the first.
  await world?.close()
  await model?.close()
})

/**
 * Called once more after Anna has quit, under the same name and without registering, so her
 * account has to be there from the first time. It replaces both shared variables, which is why
 * button and row below are functions: they read page at each call and never hold on to the closed
 * window.
 */
async function open() {
  anna = await world.openPerson('anna', { env: { LANGUAGE: 'ru' } })
  ;({ page } = anna)
}

const MARKETER = 'ruvo-core-001'
const WRITER = 'ruvo-core-021'
const TASK = 'Открываем предзаказ осенней коллекции: нужно письмо подписчикам'

/**
 * Fills in what the steps have in common. dependsOn holds keys of other steps, so a key changed
 * here has to be changed wherever another step waits for it.
 */
const stepOf = (key: string, objective: string, agentId: string, dependsOn: string[]) => ({
  key,
  title: objective,
  objective,
  agentId,
  dependsOn,
  requiredCapabilities: [],
  connectionTypes: [],
  toolKeys: [],
  risk: 'low',
  approval: 'inherit',
  waitingFor: 'none',
})
/**
 * What the model passes to propose_room. The steps form a chain: write waits for look, and
 * brain_verify waits for write and names no agent. The test then drops the marketer, so a room has
 * to come about even though the writer's step depends on his.
 */
const proposal = {
  category: 'marketing',
  agentIds: [MARKETER, WRITER],
  connectionTypes: ['gmail'],
  workflow: {
    title: 'Предзаказ',
    goal: 'Открыть предзаказ',
    description: '',
    trigger: { type: 'manual' },
    steps: [
      stepOf('look', 'Посмотрит, что весной приносило заказы', MARKETER, []),
      stepOf('write', 'Напишет письмо подписчикам', WRITER, ['look']),
      stepOf('brain_verify', 'Проверит письмо', '', ['write']),
    ],
  },
}

const button = (name: string | RegExp) => page.getByRole('button', { name })

test('a wish becomes a room: its team is proposed with reasons, changed, and answers', async () => {
  // The proposal is given only if the typed task has reached the model; anything else gets a 500.
  // A task lost on the way therefore shows up as a missing team.
  model.say(({ said }) =>
    said.includes(TASK) ? { calls: [{ tool: 'propose_room', input: proposal }] } : { status: 500 },
  )
  await button('Создать').first().click()
  await button(/^Комната с AI-агентами/).click()
  await button(/Одна комната — команда экспертов/).click()
  await page.getByRole('textbox', { name: 'Задача' }).fill(TASK)
  await button('Продолжить').click()

  // Each pattern needs the expert and the objective of their step in one button, which is the
  // reason shown beside the name. Both start out chosen, so pressing the marketer takes him away:
  // 2 − 1 = 1.
  await button(/Копирайтер.*Напишет письмо подписчикам/).waitFor()
  await button(/Менеджер по маркетингу.*что весной приносило заказы/).click()
  await page.getByText('Выбрано агентов: 1').waitFor()
  await button('Продолжить').click()
  await page.getByText('Вы создаёте AI-комнату без проекта').waitFor()
  await button('Продолжить').click()
  await page.getByRole('radio', { name: /^Работать и спрашивать/ }).click()
  await button('Создать и открыть чат').click()

  await page.getByRole('feed').getByText('С чего начнём?').waitFor()
  // The task already stands in the message field, so Enter alone sends it. The model's answer has
  // to be changed before that key, because the earlier script would meet the same task with
  // another propose_room.
  expect(await page.getByRole('textbox', { name: 'Сообщение', exact: true }).inputValue()).toBe(TASK)
  model.say(() => 'Письмо готово: «Осень уже у нас».')
  await page.keyboard.press('Enter')
  await page.getByRole('feed').getByText('Осень уже у нас').waitFor()
  const installed = await world.service.query(
    `select template_id, i.autonomy_level, objective from public.ai_room_agent_installations i
     join public.ai_room_brains using (conversation_id)`,
  )
  // Exactly one row: the marketer who was taken out must not be installed. The level comes from
  // the choice to work and ask, the objective from the task as typed.
  expect(installed).toEqual([{ template_id: WRITER, autonomy_level: 'approval', objective: TASK }])
})

const row = (name: string | RegExp) => page.getByRole('region').getByRole('button', { name })
const closeNotice = () => page.getByRole('alertdialog').getByRole('button', { name: 'Закрыть' }).click()

test('its work begins by itself on Mondays, once somebody has agreed, also after it has moved into a project', async () => {
  const workflows = () =>
    world.service.query('select id, version, trigger_definition from public.ai_room_workflows')
  await button('Действия с чатом').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Информация об AI-комнате/ })
    .click()
  await row(/^Автоматизация/).click()
  await row('Расписание').click()
  await row('По дням недели').click()
  // Typed with a dot and without the leading zero on purpose: 9.30 has to be shown and stored as
  // 09:30. Monday is stored as day 1.
  await page.getByPlaceholder('09:00').fill('9.30')
  await page.keyboard.press('Enter')
  await row(/^Пн 09:30/).waitFor()
  await page.getByRole('switch').click()
  await row('Сохранить автоматизацию').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Включить' }).click()
  await page.getByRole('alertdialog').getByText('Автоматизация сохранена').waitFor()
  await closeNotice()
  const saved = await workflows()
  expect(saved).toMatchObject([
    { trigger_definition: { type: 'schedule', weeklySlots: [{ day: 1, time: '09:30' }] } },
  ])

  await row('Назад').click()
  await row(/^Связанный проект/).click()
  await row('Создать проект').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Лён и море')
  await page.keyboard.press('Enter')
  await row(/^Связанный проект.*Лён и море/).waitFor()
  // The version is among the columns compared, so moving the room into a project may neither drop
  // the schedule nor save it anew.
  expect(await workflows()).toEqual(saved)
})

test('what its agents have done while nobody had Talvek open stands in the chat, and what they remember can be forgotten', async () => {
  const rule = 'Письма не длиннее ста слов'
  // A scheduled run takes two turns. The first gets the remember call; then the last message is
  // the tool's result, and the text ends the run. Without the check of the role, the model would
  // ask to remember again after each result.
  model.say(({ messages, said }) =>
    said.includes('run by schedule') && messages.at(-1)!.role !== 'tool'
      ? { calls: [{ tool: 'remember', input: { kind: 'rule', text: rule } }] }
      : 'Письмо к понедельнику готово.',
  )
  // Anna quits before the run falls due, so her window can have no part in it. Setting next_run_at
  // to now spares the wait for Monday.
  await anna.quit()
  await world.service.query('update public.ai_room_workflows set next_run_at = now()')
  const status = 'select status from private.ai_tasks where run_id is not null'
  // One completed task and no other: a run started twice would give two rows and fail here.
  await expect.poll(() => world.service.query(status), { timeout: 40_000 }).toEqual([{ status: 'completed' }])

  await open()
  await page.getByRole('feed').getByText('Письмо к понедельнику готово.').waitFor()
  await page.getByText('успешно обработано — 1').waitFor()
  await takePicture(page, 'worked by schedule')
  await button('Действия с чатом').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Информация об AI-комнате/ })
    .click()
  await row(/^Talvek Brain/).click()
  await page.getByText(rule).waitFor()
  await takePicture(page, 'what the Brain remembers')
  await button('Забыть').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Забыть' }).click()
  await page.getByText(rule).waitFor({ state: 'detached' })
  // Vanishing from the screen is not enough, so the stored memory is read as well. Turned into one
  // string, it shows the rule at whatever depth it might still lie.
  const kept = await world.service.query('select safe_memory from public.ai_agent_memory_scopes')
  expect(JSON.stringify(kept)).not.toContain(rule)
})

test('a room that could not be deleted stays, with the question; once deleted it leads nowhere', async () => {
  await row('Назад').click()
  const address = page.url()
  // The row that opens the question begins with the same words, hence the search inside the
  // dialog. The same button is pressed twice without opening the question again, which proves that
  // it stayed after the failure.
  const confirm = page.getByRole('dialog').getByRole('button', { name: 'Удалить AI-комнату' })
  await row(/^Удалить AI-комнату/).click()
  // Cut before confirming, so that the first attempt can't get through; mended only after the
  // notice of the failure has been read and closed.
  anna.line.cut()
  await confirm.click()
  await page.getByRole('alertdialog').getByText('AI-комната не удалена').waitFor()
  await closeNotice()
  anna.line.mend()
  await confirm.click()
  await page.getByText('Здесь появятся ваши чаты').waitFor()

  await page.goto(address)
  await page.getByText('Здесь появятся ваши чаты').waitFor()
})
