// An agent of one's own: made, checked, published, given a model and bounds; somebody else finds it, lets it do less
// than it would, and has it answer; its author alone can delete it.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * One story in five tests: each goes on from the pages and the data that the one before has left,
 * so their order matters.
 */
let model: Awaited<ReturnType<typeof startScriptedModel>>
let world: World
let anna: Page
let boris: Page

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  // The model's address is known once it runs, and the world is opened after this, so the settings
  // are there when its service starts.
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  // The tests find buttons and fields by their Russian names.
  const russian = { env: { LANGUAGE: 'ru' } }
  ;[{ page: anna }, { page: boris }] = await Promise.all([
    world.openPerson('anna', russian),
    world.openPerson('boris', russian),
  ])
  await Promise.all([
    register(anna, { login: 'anna2026', password: 'anna-password', name: 'Анна' }),
    register(boris, { login: 'bear', password: 'boris-password', name: 'Борис' }),
  ])
})
afterAll(async () => {
  // Either may be undefined if the preparation failed halfway, and this runs all the same.
  await world?.close()
  await model?.close()
})
let hasBrokenOff = false
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// Stays true once set: tests skipped afterwards have another state than "fail" and can't reset it.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

/**
 * A plain string matches any button whose name contains it, and a click on several matches throws.
 * Where names could overlap, the callers pass a pattern tied to the beginning.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
/**
 * Neighbouring steps have the same button to go on, so a test waits for the number before it
 * presses again.
 */
const stepIs = (page: Page, step: number) => page.getByText(`Шаг ${step} из 8`).waitFor()

test('an agent is made and published; one more change after the check asks for another', async () => {
  await press(anna, 'Мои AI-агенты')
  await press(anna, 'Создать AI-агента')
  // Relies on the name field having the focus by itself when the form opens.
  await anna.locator('input:focus').fill('Мастер по тканям')
  await anna.getByLabel('Описание').fill('Считает расход ткани')
  await press(anna, 'Продолжить')
  await anna.getByLabel('Роль').fill('Подбирает ткани')
  await anna.getByLabel('Системные инструкции').fill('Отвечай коротко')
  // The press above led from step 1 to 2, so these four reach 3, 4, 5 and 6, where the settings
  // are checked.
  for (const step of [3, 4, 5, 6]) {
    await press(anna, 'Продолжить')
    await stepIs(anna, step)
  }
  await press(anna, 'Проверить настройки')
  await anna.getByText('Настройки проверены').waitFor()
  await press(anna, 'Продолжить')
  await anna.getByRole('radio', { name: 'Месячная подписка' }).click()
  // Typed key by key, so the field meets "1", "12", "12," and so on, as from a keyboard.
  await anna.getByLabel('Цена').pressSequentially('12,50')
  await anna.getByRole('radio', { name: 'Бесплатно' }).click() // nobody could take a paid one yet
  await press(anna, 'Продолжить')

  // The price was touched in step 7, after the check in step 6, so publishing asks for a new check
  // and its button leads back there.
  await press(anna, 'Опубликовать агента')
  const question = anna.getByRole('alertdialog')
  await question.getByRole('button', { name: 'Проверить настройки' }).click()
  // The question has a button of the same name as step 6. It must be gone, or the next press would
  // find two.
  await question.waitFor({ state: 'detached' })
  await stepIs(anna, 6)
  await press(anna, 'Проверить настройки')
  for (const step of [7, 8]) {
    await press(anna, 'Продолжить')
    await stepIs(anna, step)
  }
  await press(anna, 'Опубликовать агента')
  await press(anna, 'Открыть')
  await anna.getByText('Опубликован · Маркетинг').waitFor()
  // Listings without a creator are left out. The null amount shows that the 12,50 typed before
  // choosing "free" was not kept.
  expect(
    await world.service.query(
      'select title, price_type, price_amount from public.ai_agent_listings where creator_id is not null',
    ),
  ).toEqual([{ title: 'Мастер по тканям', price_type: 'free', price_amount: null }])
})

test('its author chooses how its model is found, and how far it may go', async () => {
  await press(anna, /Мастер по тканям/)
  await press(anna, /^Модель AI/)
  await anna.getByRole('radio', { name: /^Динамическая/ }).click()
  await press(anna, 'Сохранить')
  // A press waits until its button is there, so the page isn't left before the choice is saved.
  await press(anna, 'Сохранено')
  await press(anna, 'Назад')
  await press(anna, /^Разрешения/)
  await anna.getByRole('radio', { name: /^Только советовать/ }).click()
  await press(anna, 'Сохранить')
  await anna.getByRole('button', { name: 'Сохранено' }).waitFor()
  await press(anna, 'Назад')
  await anna.getByRole('button', { name: /^Модель AI.*Динамическая/ }).waitFor()
  // Two tables are checked at once: the way to find a model is a preference, the bound stands on
  // the author's own instance, and the template joins them. "Only advise" is stored as "blocked"
  // for messages.
  expect(
    await world.service.query(
      `select strategy, permission_ceiling->>'messages' as messages from public.ai_agent_model_preferences
       join public.ai_user_agent_instances using (template_id)`,
    ),
  ).toEqual([{ strategy: { mode: 'dynamic' }, messages: 'blocked' }])
})

/** What the service lets the agent do in the only room: "free", "asked" or "refused". */
async function rights() {
  // Takes the first row, which is enough while one agent is installed in one room. Before any
  // installation the result would be undefined.
  const [may] = await world.service.query(
    `select private.tool_right(conversation_id, template_id, 'web.read') as reads,
      private.tool_right(conversation_id, template_id, 'image.generate') as draws,
      private.tool_right(conversation_id, template_id, 'browser.submit') as acts
     from public.ai_room_agent_installations`,
  )
  return may
}

test('somebody else finds it and takes it into their room, where it may do less than it proposes', async () => {
  await press(boris, 'Создать')
  await press(boris, /^Комната с AI-агентами/)
  await press(boris, 'Создать AI-комнату')
  await boris.getByRole('feed').getByText('Опишите задачу').waitFor()
  // Kept for the way back: the test wanders through the room's settings and the market, and the
  // next one writes in this chat.
  const chat = boris.url()
  await press(boris, 'Действия с чатом')
  await boris
    .getByRole('dialog')
    .getByRole('button', { name: /^Информация об AI-комнате/ })
    .click()
  await press(boris, /^AI-агенты/)
  await press(boris, 'Добавить AI-агента')
  await boris.getByText('Сообщество').click()
  // A part of a word is enough: "ткан" has to find "Мастер по тканям".
  await boris.getByRole('textbox', { name: 'Поиск AI-агентов' }).fill('ткан')
  await takePicture(boris, 'found')
  await press(boris, /Мастер по тканям/)
  await press(boris, 'Установить агента')
  await boris.getByRole('radio', { name: /^Только советовать/ }).click()
  await takePicture(boris, 'installing')
  await press(boris, 'Установить и активировать')
  await boris.getByRole('alertdialog').getByRole('button', { name: 'Открыть' }).click()
  await boris.getByRole('button', { name: /Мастер по тканям/ }).waitFor()
  await takePicture(boris, 'installed')
  // Advising rules out sending a form, while reading and drawing stay free. Drawing falls away in
  // the last test, when Boris narrows the agent itself.
  expect(await rights()).toEqual({ reads: 'free', draws: 'free', acts: 'refused' })

  await press(boris, 'Добавить AI-агента')
  await boris.getByText('Сообщество').click()
  await press(boris, /Мастер по тканям/)
  await press(boris, 'Сменить модель') // the market knows that it is there already
  await boris.goto(chat)
})

test('it works there by what its author has told it, and the room gets its answer', async () => {
  // The plan has to name the agent by its id, which came into being with the agent and is read
  // back here.
  const [{ id: agentId }] = await world.service.query<{ id: string }>(
    'select template_id as id from public.ai_room_agent_installations',
  )
  const steps = [{ title: 'Посчитать', objective: 'Сколько нужно ткани', agentId, tools: [] }]
  // The answer depends on what the request contains. The first has neither phrase and gets a plan,
  // the agent's own contains "Your step" and gets "Два метра сорок", and the next one contains
  // that result and gets the final sentence.
  model.say(({ said }) => {
    if (said.includes('Your step')) return 'Два метра сорок'
    return said.includes('Два метра сорок')
      ? 'На платье уйдёт 2,4 м льна.'
      : { calls: [{ tool: 'plan', input: { summary: 'Посчитать ткань', steps } }] }
  })
  await boris.getByRole('textbox', { name: 'Сообщение', exact: true }).fill('Сколько льна уйдёт на платье?')
  await boris.keyboard.press('Enter')
  await boris.getByRole('feed').getByText('На платье уйдёт 2,4 м льна.').waitFor()
  await takePicture(boris, 'answered')
  // The request made for the agent itself, not those of the Brain around it. Name and instructions
  // in it come from the form filled in by the first test.
  const own = model.asked.find(({ said }) => said.includes('Your step'))!
  expect(own.said).toContain('You are Мастер по тканям')
  expect(own.said).toContain('Отвечай коротко')
})

test('whoever has it narrows its bounds further, but can’t delete it; its author can', async () => {
  // Anna's page still shows the agent since the second test. Only its path is taken and put on the
  // origin of Boris's own page, which may differ from hers.
  await boris.goto(new URL(new URL(anna.url()).pathname, boris.url()).href)
  await boris.getByRole('heading', { name: 'Мастер по тканям' }).waitFor()
  await boris.getByText('Сообщество').waitFor()
  // `count` doesn't wait, so the two lines above make sure that the page is there. On an empty
  // page 0 would prove nothing.
  expect(await boris.getByRole('button', { name: 'Удалить моего агента' }).count()).toBe(0)
  await press(boris, /^Разрешения/)
  await boris.getByRole('radio', { name: /^Только советовать/ }).click()
  await press(boris, 'Сохранить')
  await boris.getByRole('button', { name: 'Сохранено' }).waitFor()
  // Compared with the rights at the installation, drawing went from "free" to "refused": the bound
  // that Boris sets for the agent reaches the room where it already works.
  expect(await rights()).toEqual({ reads: 'free', draws: 'refused', acts: 'refused' })
  await press(boris, 'Назад')
  await press(boris, 'Добавить')
  await boris.getByText(/Черновики кампаний\s*Запрещено/).waitFor() // what would go along to the next room
  await takePicture(boris, 'narrowed')
  await press(boris, 'Назад')

  await press(anna, 'Удалить моего агента')
  // The button in the question has the same name as the one that opened it, so it is looked for
  // inside the dialog.
  await anna.getByRole('alertdialog').getByRole('button', { name: 'Удалить моего агента' }).click()
  await anna.getByRole('heading', { name: 'Официальные агенты Talvek' }).waitFor()
  await anna.getByText('Мастер по тканям').waitFor({ state: 'detached' })
  // Boris went back to the agent's page before the deletion, so loading it again asks for an agent
  // that is gone.
  await boris.reload()
  await boris.getByText('Агент недоступен').waitFor()
})
