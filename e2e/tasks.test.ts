// A task of agents that takes its time: its person comes back to it, pays for more of it, and changes their mind.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { takePicture } from './pictures.ts'
import { ANNA, RUSSIAN } from './talk.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * All four are filled in by beforeAll and shared by both tests, so the room, the finished tasks
 * and the environment carry over from the first to the second. `page` changes in the middle of the
 * first test, when Anna quits and `open` gives her a new window.
 */
let model: Awaited<ReturnType<typeof startScriptedModel>>
let world: World
let anna: Awaited<ReturnType<World['openPerson']>>
let page: Page

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  // The model is started before this because its address goes in here. At two cents a reply a
  // budget of 0.03 covers one reply; a second would bring the sum to 0.04, and that is where the
  // first test expects its task to stop.
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_AI_PRICES: '10/100', // two cents for each reply
    TALVEK_AI_BUDGET: '0.03',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  await open()
  await register(page, ANNA)
  await button('Создать').first().click()
  await button('Комната с AI-агентами').click()
  await page.getByRole('textbox', { name: 'НАЗВАНИЕ КОМНАТЫ' }).fill('Магазин')
  await button('Создать AI-комнату').click()
  await message('Опишите задачу').waitFor()
  // Adds the agent to the room with plain SQL. The select takes its rows from the rooms that
  // exist, so it must come after the wait above: with no room yet it would insert nothing and
  // raise no error.
  await world.service.query(
    `insert into public.ai_room_agent_installations (conversation_id, template_id, installed_by, autonomy_level)
     select conversation_id, 'ruvo-core-021', created_by, 'approval'
     from public.ai_rooms join public.conversations on id = conversation_id`,
  )
})
// With `?.` a start that failed halfway still closes whatever had been opened. The world goes
// first, as it is the one that calls the model.
afterAll(async () => {
  await world?.close()
  await model?.close()
})

async function open() {
  anna = await world.openPerson('anna', RUSSIAN)
  ;({ page } = anna)
}

/**
 * The default `at = page` is evaluated at each call, so after `open` the same helper looks in the
 * new window. Pass a page only to look in somebody else's.
 */
const button = (name: string | RegExp, at = page) => at.getByRole('button', { name })
const message = (text: string, at = page) =>
  at.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })
const priceList = (price: number) => ({
  name: `прайс ${price}.txt`,
  mimeType: 'text/plain',
  buffer: Buffer.from(`Пальто: ${price} €`),
})
/**
 * A scripted reply that calls the `ask` tool with one question. Each label becomes an option,
 * which the tests then press as a button of that name.
 */
const ask = (question: string, ...labels: string[]) => ({
  calls: [{ tool: 'ask', input: { questions: [{ question, options: labels.map((label) => ({ label })) }] } }],
})

/**
 * The wait for the file chooser starts together with the press. Were the press awaited first, the
 * event could pass before anybody listened for it.
 */
async function choose(press: () => Promise<void>, file: ReturnType<typeof priceList>) {
  const [dialog] = await Promise.all([page.waitForEvent('filechooser'), press()])
  await dialog.setFiles(file)
}

async function request(text: string, file: ReturnType<typeof priceList>) {
  await button('Прикрепить').click()
  await choose(
    () =>
      page
        .getByRole('dialog')
        .getByRole('button', { name: /^Документ/ })
        .click(),
    file,
  )
  // The file has to be shown as attached before the text is sent. `last()` is needed because the
  // same name may stand more than once on the page.
  await page.getByText(file.name).last().waitFor()
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).fill(text)
  await page.keyboard.press('Enter')
}

/** What a task was given is kept for a day after it was paused. */
async function letDaysPass() {
  // Two days is more than the one day that files are kept. The trigger is off only while
  // `updated_at` is written by hand, and on again before the test continues.
  const { query } = world.service
  await query('alter table private.ai_tasks disable trigger ai_task_changes')
  await query(`update private.ai_tasks set updated_at = now() - interval '2 days' where status = 'paused'`)
  await query('alter table private.ai_tasks enable trigger ai_task_changes')
  await query('update private.chores set last_cleaning = now()')
}

test('days later, a task goes on with an answer, a larger budget and the file that it began with', async () => {
  // The tests for words run from the latest answer to the earliest: once "Завтра" has been said,
  // "Покупателям" is still there too, so the other order would ask "Когда?" for ever. The price is
  // read out of what the model was told, so the 80 at the end shows that the restored file reached
  // it.
  model.say(({ said }) => {
    if (said.includes('Завтра')) return `Пальто за ${/Пальто: (\d+)/.exec(said)?.[1]} €, завтра.`
    return said.includes('Покупателям') ? ask('Когда?', 'Сегодня', 'Завтра') : ask('Кому?', 'Покупателям')
  })
  await request('Напишите письмо по прайсу', priceList(80))
  await button('Покупателям').waitFor()
  // The question has to outlive the window: it is answered in a new one.
  await anna.quit()
  await open()
  await button('Покупателям').click()

  const spent = page.getByText('Бюджет задачи исчерпан')
  await spent.waitFor()
  await letDaysPass()
  await button('Восстановить исходные файлы').click()
  await button('Восстановить исходные файлы').waitFor({ state: 'detached' })
  await button('Изменить бюджет').click()
  await takePicture(page, 'a budget')
  // A decimal comma, as one types it in Russian. The three replies of this task come to 0.06, well
  // within 1.5.
  await page.getByRole('dialog').getByRole('textbox').fill('1,5')
  await page.keyboard.press('Enter')
  await spent.waitFor({ state: 'detached' })
  await button('Продолжить').click()
  await button('Завтра').click()
  await message('Пальто за 80 €, завтра.').waitFor()
})

test('with another file a task gets another plan, which is agreed to at another computer', async () => {
  // Room for fifty replies at two cents each, so that this task does not stop for money as the one
  // before did.
  process.env.TALVEK_AI_BUDGET = '1'
  const steps = [{ title: 'Письмо', objective: 'Написать', agentId: 'ruvo-core-021', tools: [] }]
  // A step or a tool result is looked for first, since the word "новому" stays in what was said
  // and would bring up the plan again. The answer lists each different price once: had the old
  // file come along with the new one, it would read "Пальто: 90,Пальто: 95" and the expected text
  // would not be found.
  model.say(({ said, messages }) => {
    if (said.includes('Your step') || messages.at(-1)!.role === 'tool')
      return `Теперь ${[...new Set(said.match(/Пальто: \d+/g))].join()} €.`
    return said.includes('новому')
      ? { calls: [{ tool: 'plan', input: { summary: 'Письмо по новому прайсу', steps } }] }
      : ask('О чём письмо?', 'О скидках')
  })
  await request('Ещё одно письмо', priceList(90))
  await button('О скидках').waitFor()
  await button('Действия с чатом').click()
  await button('История задач').click()
  // The task of the test before can be in this history too, hence `first()`.
  await button('Изменить задание').first().click()
  const sheet = page.getByRole('dialog')
  await choose(
    () => sheet.getByRole('button', { name: 'Добавить файл в новый набор' }).click(),
    priceList(95),
  )
  await sheet.getByText('прайс 95.txt').waitFor()
  await sheet.getByRole('textbox').fill('Письмо по новому прайсу')
  await sheet.getByRole('button', { name: 'Сохранить', exact: true }).click()
  await button('Подтвердить план').waitFor()

  const { page: laptop } = await world.openPerson('laptop', RUSSIAN)
  await button('Войти', laptop).first().click()
  await laptop.locator('input[autocomplete=username]').fill(ANNA.login)
  await laptop.locator('input[autocomplete=current-password]').fill(ANNA.password)
  await laptop.keyboard.press('Enter')
  const room = laptop.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: /^Магазин/ })
  await room.waitFor()
  await laptop.waitForTimeout(500) // a press is meant for the chat that was seen there
  await room.click()
  await button('Подтвердить план', laptop).waitFor()
  await takePicture(laptop, 'a plan at another computer')
  await button('Подтвердить план', laptop).click()

  // Agreed to on the laptop only, the plan must also go ahead in Anna's first window: the result
  // appears there, the button to agree disappears, and the count of one shows that the result was
  // not delivered twice.
  for (const at of [laptop, page]) await message('Теперь Пальто: 95 €.', at).waitFor()
  await button('Подтвердить план').waitFor({ state: 'detached' })
  expect(await message('Теперь Пальто: 95 €.').count()).toBe(1)
})
