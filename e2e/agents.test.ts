// A room with agents: somebody writes there as in any chat, and gets an answer, a question or a plan. A friend has the
// same room open all the time.
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { drawPhoto } from './friend.ts'
import { takePicture } from './pictures.ts'
import { hold, openTalk, RUSSIAN, voices } from './talk.ts'
import { openWorld, type World } from './world.ts'

let model: Awaited<ReturnType<typeof startScriptedModel>>
let world: World
/**
 * This and `friend` get a new page when a window is closed and opened again. Locators made from
 * the old one are of no use then, so the helpers look the page up at each call.
 */
let page: Page
let friend: Page
let boris: Awaited<ReturnType<typeof openTalk>>[1]
/** Closes Talvek at the one who writes. */
let quit: () => Promise<unknown>
let hasBrokenOff = false

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  // Set before the world opens, so its service finds them. The speech model is removed and put
  // back later, while everything runs.
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_AI_IMAGE_MODEL: 'painter',
    TALVEK_AI_SPEECH_MODEL: 'listener',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  ;[{ page, quit }, boris] = await openTalk(world)
  friend = boris.page
  // Exact, as the names of other buttons contain this word, too.
  await page.getByRole('button', { name: 'Создать', exact: true }).click()
  await page.getByRole('button', { name: 'Комната с AI-агентами' }).click()
  await page.getByRole('textbox', { name: 'НАЗВАНИЕ КОМНАТЫ' }).fill('Осенняя коллекция')
  await page.getByPlaceholder('Найдите человека по идентификатору').fill('bear')
  await page.getByRole('checkbox', { name: '@bear' }).click()
  await page.getByRole('button', { name: 'Создать AI-комнату' }).click()
  // The greeting shows that the room exists and is open, so the friend can look for it.
  await message('Опишите задачу').waitFor()
  await openRoom(friend)
})
afterAll(async () => {
  await world?.close()
  await model?.close()
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const chat = (at: Page, title: string) =>
  at.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: title, exact: true })
/** A press right after rows have moved is meant for the chat that stood there before: then it is pressed again. */
const openRoom = (at: Page) =>
  vi.waitFor(async () => {
    // Click and check are repeated together. If another chat was hit, the header doesn't come
    // within a second, the attempt throws, and the next one clicks again, for up to 20 seconds.
    await chat(at, 'Осенняя коллекция').click()
    const header = at.locator('header').getByRole('button', { name: 'Осенняя коллекция' })
    await header.waitFor({ timeout: 1_000 })
  }, 20_000)
/**
 * The default is evaluated at each call, so it is the page that is open now, also after a restart.
 */
const field = (at = page) => at.getByRole('textbox', { name: 'Сообщение', exact: true })
/**
 * Matches a part of the text and ignores case, so one text may find several bubbles. Waiting on
 * such a locator throws unless one is chosen.
 */
const message = (text: string, at = page) =>
  at.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })

/**
 * Ends when the text stands in the writer's own feed, which says nothing yet about whether it has
 * left the device.
 */
async function write(text: string, at = page) {
  await field(at).fill(text)
  await at.keyboard.press('Enter')
  await message(text, at).waitFor()
}

test('what somebody writes is answered by the Brain, which is seen at work until then', async () => {
  // The delay leaves time to see the row that tells of the work. Without it the answer could be
  // there before the test looks.
  model.say(() => ({ text: 'Весной больше всего заказов принесло **письмо**.', after: 1_500 }))
  await write('Что весной приносило заказы?')
  const row = page.getByRole('status').filter({ hasText: 'Talvek Brain' })
  await row.waitFor()
  // Looked for without the asterisks, so it is found only if the bold text was rendered.
  const answer = message('Весной больше всего заказов принесло письмо.')
  await answer.waitFor()
  expect(await answer.textContent()).toContain('LLM · small')
  await row.waitFor({ state: 'detached' })
  // Counted after the row is gone, when the finished answer has taken its place: one bubble and
  // not a second one left from the work.
  expect(await answer.count()).toBe(1)
  expect(await page.getByRole('feed').textContent()).not.toContain('работает над задачей')
})

test('a question is answered by a press on an option, and the answer stands in the chat, too', async () => {
  const options = [{ label: 'Всем подписчикам' }, { label: 'Покупателям', recommended: true }]
  // The first request ends with the person's message and gets a question. After the press the last
  // message is the tool's result, and its content decides the sentence, so a wrong option would
  // show as "никому" and fail below.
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
  // "Пишу: покупателям." matches, too, once it has come, since case is ignored. The first bubble
  // is the person's own answer.
  await message('Покупателям').first().waitFor()
  await message('Пишу: покупателям.').waitFor()
})

test('a task gets another goal, and goes on once its new plan is agreed to', async () => {
  const room = new URL(page.url()).pathname.split('/').at(-1)
  // Puts an agent into the room directly, with "approval" as its level. The plan made below then
  // waits for a press.
  await world.service.query(
    `insert into public.ai_room_agent_installations (conversation_id, template_id, installed_by, autonomy_level)
     select id, 'ruvo-core-021', created_by, 'approval' from public.conversations where id = $1`,
    [room],
  )
  const steps = [{ title: 'Написать', objective: 'Письмо', agentId: 'ruvo-brain', tools: [] }]
  // The order of the cases matters, as the new goal stays in later requests. First comes a
  // question, then, with "темы на выбор" in the goal, a plan, then the step gives "Черновик", and
  // that is checked before the goal. The other way round the Brain would plan again and not
  // finish.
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
  // Earlier tests have left tasks in this room, so the topmost is taken.
  await page.getByRole('button', { name: 'Изменить задание' }).first().click()
  await page.getByRole('dialog').getByRole('textbox').fill('Письмо и две темы на выбор')
  await page.getByRole('dialog').getByRole('button', { name: 'Сохранить' }).click()
  await page.getByRole('button', { name: 'Подтвердить план' }).click()
  await message('Готово: письмо и две темы.').waitFor()
})

async function attach(entry: RegExp, file: { name: string; mimeType: string; buffer: Buffer }) {
  await page.getByRole('button', { name: 'Прикрепить' }).click()
  // The wait for the file chooser begins before the click that opens it. One after the other, the
  // event could pass unheard.
  const [dialog] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('dialog').getByRole('button', { name: entry }).click(),
  ])
  await dialog.setFiles(file)
}

test('agents see the photo, the document and the page that they are asked about, and keep their hands off what is refused', async () => {
  const shop = createServer((_, response) => {
    response.setHeader('Content-Type', 'text/html; charset=utf-8')
    response.end('<title>Магазин</title><p>Пальто стоит 90 €</p>')
  }).listen(0, '127.0.0.1')
  // The port is chosen by the system, so the address can be read once the server listens.
  await once(shop, 'listening')
  const url = `http://127.0.0.1:${(shop.address() as AddressInfo).port}/`

  model.say(() => 'Красивое пальто.')
  await attach(/^Галерея/, { name: 'пальто.png', mimeType: 'image/png', buffer: drawPhoto('teal') })
  await page.getByText('Фото выбрано').waitFor()
  await write('Вот новое пальто')
  await message('Красивое пальто.', friend).waitFor()
  // `[^]*` spans line breaks, too, so this checks at the friend's that the answer stands below the
  // message that came with the photo.
  expect(await friend.getByRole('feed').innerText()).toMatch(/Вот новое пальто[^]*Красивое пальто/)

  const rules = { risk: 'low', approval: 'inherit', waitingFor: 'none', requiredCapabilities: [] }
  // What both steps of the flow share. It is spread before `dependsOn` in the second, so
  // `['look']` replaces the empty list. Spread after it, the step would depend on nothing.
  const step = { objective: '', dependsOn: [], connectionTypes: [], toolKeys: [], ...rules }
  const flow = {
    title: 'Сверять цены каждый день',
    goal: 'Верные цены',
    description: '',
    trigger: { type: 'manual' },
    steps: [
      { key: 'look', title: 'Сверить', agentId: 'ruvo-core-021', ...step },
      { key: 'brain_verify', title: 'Проверить', agentId: '', ...step, dependsOn: ['look'] },
    ],
  }
  // Looks at the last message alone, since earlier ones stay in the conversation. The person's
  // message has the price 80 and leads to reading the page, the page has 90 and leads to saving a
  // flow, and the refusal leads to the answer.
  model.say(({ messages }) => {
    const last = JSON.stringify(messages.at(-1)!.content)
    if (last.includes('refused')) return 'На сайте 90 €, в прайсе 80 €.'
    return last.includes('90 €')
      ? { calls: [{ tool: 'save_workflow', input: flow }] }
      : { calls: [{ tool: 'web_read', input: { url } }] }
  })
  const prices = { name: 'прайс.txt', mimeType: 'text/plain', buffer: Buffer.from('Пальто: 80 €') }
  await attach(/^Документ/, { ...prices, name: 'прайс.pdf' })
  await page.getByText('Для анализа выберите TXT или CSV.').waitFor() // agents read nothing else
  // The notice has to go before the next attempt can reach the buttons behind it.
  await page.getByRole('button', { name: 'Закрыть', exact: true }).click()
  await attach(/^Документ/, prices)
  await page.getByText('прайс.txt').waitFor()
  await write(`Сверьте цену с ${url}`)
  // The card for saving the flow bears its title. Refusing it is what puts "refused" into the next
  // request.
  const card = page.getByRole('region', { name: flow.title })
  await card.waitFor()
  await takePicture(page, 'an action waits for a word')
  await card.getByRole('button', { name: 'Отклонить' }).click()

  const answer = 'На сайте 90 €, в прайсе 80 €.'
  await message(answer).waitFor()
  await message(answer, friend).waitFor()
  await takePicture(page, 'the answer')
  await takePicture(friend, 'the answer at the friend')
  shop.close()
  // The last request produced the final answer, and it still holds the text of the document and
  // the photo from the message before.
  const { said } = model.asked.at(-1)!
  expect(said).toContain('Пальто: 80 €')
  expect(said).toContain('data:image/')
  // A select without columns returns an empty object for each row, so an empty list means that no
  // flow was saved.
  expect(await world.service.query('select from public.ai_room_workflows')).toEqual([])
  // Looked at after both have the answer: it came to each of them once.
  expect([await message(answer).count(), await message(answer, friend).count()]).toEqual([1, 1])
})

async function speak() {
  const before = await voices(page).count()
  await hold(page)
  await page.waitForTimeout(1_000)
  await page.mouse.up()
  // Positions start at 0, so the old count is the place of the new message: with two there before,
  // `nth(2)` is the third.
  await voices(page).nth(before).waitFor()
}

test('agents that understand no speech say so once, and hear a voice message as soon as they can', async () => {
  const refusal = message('пока не понимает голосовые сообщения')
  // Taken from the running service, so it counts from the next voice message on.
  delete process.env.TALVEK_AI_SPEECH_MODEL
  await speak()
  await refusal.waitFor()
  await speak()
  await chat(page, 'Борис').click()
  // Waits until the other chat has replaced the feed. Otherwise the old bubble could pass for the
  // one that has to be there after coming back.
  await refusal.waitFor({ state: 'detached' })
  await openRoom(page)
  await refusal.waitFor()
  await speak()
  // Time for another refusal to turn up. Three voice messages have been sent by now, and the count
  // must still be 1.
  await page.waitForTimeout(1_500)
  expect(await refusal.count()).toBe(1)
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  await takePicture(page, 'agents understand no speech')
  await chat(page, 'Борис').click()
  // The room is left and opened a second time, now with all three voice messages in it. The wait
  // below would also throw if there were two refusals.
  await refusal.waitFor({ state: 'detached' })
  await openRoom(page)
  await refusal.waitFor()

  process.env.TALVEK_AI_SPEECH_MODEL = 'listener'
  // What the speech model is going to hear. The sentence below depends on it: if the words don't
  // reach the Brain, the answer is "Не понимаю" and the test stops there.
  model.media.heard = 'Сколько писем мы отправили?'
  model.say(({ said }) => (said.includes('Сколько писем мы отправили?') ? 'Двенадцать писем.' : 'Не понимаю'))
  await speak()
  await message('Двенадцать писем.').waitFor()
  // Earlier bubbles stand above, so the last three are compared, in order: the voice message, what
  // was understood, and the answer.
  const said = await page.getByRole('feed').locator('[data-bubble]').allInnerTexts()
  const order = ['Голосовое сообщение', 'Вы сказали: «Сколько писем мы отправили?»', 'Двенадцать писем.']
  expect(said.slice(-3)).toEqual(order.map((text) => expect.stringContaining(text)))
  await takePicture(page, 'agents have heard a voice message')
})

test('what agents could not hear is answered once: a page knew nothing of them, or was closed without a connection', async () => {
  const title = 'Лаборатория'
  // A piece of SQL that finds the newest group, which is the one made below. It is put into the
  // insert as text, since a parameter could carry a value but no query.
  const room = `(select id from public.conversations where kind = 'group' order by created_at desc limit 1)`
  await page.getByRole('button', { name: 'Создать', exact: true }).click()
  await page.getByRole('button', { name: /^Создать группу/ }).click()
  await page.getByPlaceholder('Например, Наша команда').fill(title)
  await page.getByPlaceholder('Введите идентификатор').fill('bear')
  await page.getByRole('checkbox', { name: '@bear' }).click()
  await page.getByRole('button', { name: 'Готово' }).click()
  await chat(friend, title).waitFor()
  await friend.waitForTimeout(500) // a press right after a row has come is meant for another
  await chat(friend, title).click()
  await field(friend).waitFor()

  model.say(({ said }) => (said.includes('Вы ещё тут') ? 'Мы всегда тут.' : 'Слышим вас.'))
  // The friend is cut off before the group gets its agents, so this page writes without knowing of
  // them. The message leaves after `mend`, and has to be answered all the same.
  boris.line.cut()
  await world.service.query(`insert into public.ai_rooms (conversation_id) values (${room})`)
  await write('Меня слышно?', friend)
  boris.line.mend()
  await message('Слышим вас.', friend).waitFor()

  boris.line.cut()
  // By now the page knows of the agents, but the message can't leave. It appears in the feed while
  // the notice tells that the Brain waits.
  await write('Вы ещё тут?', friend)
  await friend.getByText('Brain ждёт восстановления связи').waitFor()
  await takePicture(friend, 'agents out of reach')
  await boris.quit()
  // Mended after the window is closed, so the old page has no chance to send the message. It has
  // to come from what was kept for the new window.
  boris.line.mend()
  boris = await world.openPerson('boris', RUSSIAN)
  // The old page is closed, and the helpers and tests after this need the new one.
  friend = boris.page
  await chat(friend, title).click()
  await message('Мы всегда тут.', friend).waitFor()
  await message('Мы всегда тут.').waitFor()
  // The lists are compared whole, so a message sent twice or a second answer would make five
  // bubbles and fail, at either of the two.
  for (const at of [page, friend])
    expect(await at.getByRole('feed').locator('[data-bubble]').allTextContents()).toEqual(
      ['Меня слышно?', 'Слышим вас.', 'Вы ещё тут?', 'Мы всегда тут.'].map((text) =>
        expect.stringContaining(text),
      ),
    )
  // Both go back to the shared room, where the next test writes and looks.
  for (const at of [page, friend]) await openRoom(at)
})

test('a picture that is made while the window is closed stands in the chat once, when it is opened again', async () => {
  model.media.picture = drawPhoto('#3a7', 1536, 1024).toString('base64')
  const input = { description: 'A white disc', shape: 'wide', caption: 'Белый круг' }
  // The call for the picture is held back for three seconds, which leaves time to close the window
  // before anything is drawn.
  model.say(({ messages }) =>
    messages.at(-1)!.role === 'tool'
      ? 'Картинка готова.'
      : { calls: [{ tool: 'image_generate', input }], after: 3_000 },
  )
  await write('Нарисуйте круг')
  // The window may close once the model has been asked. Closed earlier, the message might not have
  // left it.
  await vi.waitFor(() => expect(model.asked.at(-1)!.said).toContain('Нарисуйте круг'), 10_000)
  await quit()
  // Asks for the operation and its task together: the picture alone isn't enough, the task has to
  // be completed, too. One row means that it was made once.
  const isMade = `select from private.ai_tasks t join private.ai_operations o on o.task_id = t.id
    where o.tool_key = 'image.generate' and o.state = 'succeeded' and t.status = 'completed'`
  // No window of the writer is open until this holds, so the picture can't have come to a page
  // that was watching.
  await vi.waitFor(async () => expect(await world.service.query(isMade)).toHaveLength(1), 20_000)

  // The first visit has to bring the picture in, the second shows that opening the room again adds
  // no other.
  for (const visit of ['first', 'second']) {
    ;({ page, quit } = await world.openPerson('anna', RUSSIAN))
    await openRoom(page)
    await message('Картинка готова.').waitFor()
    const picture = message('Белый круг').locator('[data-picture] img')
    await picture.first().waitFor()
    // Time for a double to appear, since the count doesn't wait.
    await page.waitForTimeout(2_000)
    expect(await picture.count()).toBe(1)
    expect(await message('Белый круг').textContent()).toMatch(/AI · RUVO\s*painter/)
    await takePicture(page, `a picture of an agent, ${visit} visit`)
    await quit()
  }
  // The friend's window was open all the while and got the picture once as well, whatever the
  // writer's visits did.
  expect(await message('Белый круг', friend).count()).toBe(1)
})
