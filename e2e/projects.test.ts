// A project and what belongs to it: an agent out of the market, services, and a room whose agents use them.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { startPostgres } from '../dev/service/database/tests/postgres.ts'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { startGitHost } from '../supabase/functions/_services/testing/gitHost.ts'
import { startSshServer } from '../supabase/functions/_services/testing/sshServer.ts'
import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * Tells the life of one project in a single window: it gets an agent, a server, a database and a
 * repository, then rooms that work with them, and is deleted at the end. The model, the SSH
 * server, Postgres and the Git host run locally; the model says what the current test has scripted
 * through `model.say`. Connections are found again by the names given here, so the room needs
 * 'Склад' and 'Касса' from the earlier tests. After a failure `hasBrokenOff` skips what remains.
 */
let model: Awaited<ReturnType<typeof startScriptedModel>>
let ssh: Awaited<ReturnType<typeof startSshServer>>
let postgres: Awaited<ReturnType<typeof startPostgres>>
let world: World
let page: Page
let hasBrokenOff = false

/**
 * Chosen for the questions asked later: two of the three orders are paid, so a count gives "paid
 * 2", and of the two customers a search for Борис must leave Вера out.
 */
const SHOP = `
  create table customers (name text, email text);
  insert into customers values ('Борис', 'boris@example.org'), ('Вера', 'vera@example.org');
  create table orders (id int, status text);
  insert into orders values (7, 'paid'), (8, 'open'), (9, 'paid')`

beforeAll(async () => {
  ;[model, ssh, postgres] = await Promise.all([
    startScriptedModel(() => 'Готово'),
    startSshServer(),
    startPostgres(),
  ])
  // Set before the world opens, so that whatever it reads at its start already finds the model's
  // address.
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  const shop = postgres.admin()
  await shop.connect()
  await shop.query(SHOP)
  await shop.end()
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  ;({ page } = await world.openPerson('anna', { env: { LANGUAGE: 'ru' } }))
  await register(page, { login: 'anna2026', password: 'anna-password', name: 'Анна' })
})
afterAll(async () => {
  // When the setup fails halfway, some of these were never assigned; `?.` lets the others still be
  // closed.
  await world?.close()
  await Promise.all([model?.close(), ssh?.close(), postgres?.stop()])
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

/**
 * A string matches part of a name, and several buttons may fit, which a click would refuse;
 * `first` takes the one that comes first in the page.
 */
const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()
const title = (name: string) => page.getByRole('heading', { level: 1, name }).waitFor()

async function answer(text: string, button: string) {
  const alert = page.getByRole('alertdialog').filter({ hasText: text })
  await alert.getByRole('button', { name: button }).click()
  // Waits until the alert is gone, so that the next one, often with the same text, is not mistaken
  // for it.
  await alert.waitFor({ state: 'detached' })
}

/**
 * Ends with Enter and does not wait for an outcome: what follows, a fingerprint to trust or a
 * refusal, is for the caller to answer.
 */
async function describeServer(name: string, password: string) {
  await press('Добавить сервер')
  await page.getByLabel('Название').fill(name)
  await page.getByLabel('Адрес', { exact: true }).fill('127.0.0.1')
  await page.getByLabel('Порт').fill(String(ssh.port))
  await page.getByLabel('Пользователь').fill(ssh.username)
  await page.getByPlaceholder('Введите пароль').fill(password)
  await page.keyboard.press('Enter')
}

test('a project is made, renamed, and gets an agent out of the market', async () => {
  await press('Проекты')
  await press('Создать проект')
  await page.getByLabel('Название проекта').fill('Лён')
  await page.keyboard.press('Enter')
  await title('Лён')
  await press(/^Переименовать/)
  await page.getByRole('textbox', { name: 'Переименовать проект' }).fill('Лён и море')
  await page.keyboard.press('Enter')
  await title('Лён и море')

  await press(/^AI-агенты/)
  await page.getByPlaceholder('Поиск AI-агентов').fill('аналитик данных')
  await press(/^Аналитик данных/)
  await press('Установить агента')
  await press('Установить и активировать')
  await answer('Агент установлен', 'Открыть')
  await title('Лён и море')
  await page.getByText('1 AI').waitFor()
})

test('a server is saved once its key is trusted and its password is right', async () => {
  await press(/^Подключения/)
  await press(/^SSH-серверы/)
  await describeServer('Склад', 'другой пароль')
  // The fingerprint is asked about before the password is tried, so the wrong password is refused
  // only after it was trusted. Nothing has been saved by then, which is why the same question
  // returns at each new attempt.
  await answer('SHA256:', 'Доверять и сохранить')
  await answer('Сервер не принял имя, пароль или ключ.', 'Закрыть')

  await page.getByPlaceholder('Введите пароль').fill(ssh.password)
  await page.keyboard.press('Enter')
  // Declining the fingerprint must cost nothing: the password is still in its field, and Enter
  // alone starts the next attempt.
  await answer('SHA256:', 'Отмена')
  expect(await page.getByPlaceholder('Введите пароль').inputValue()).toBe(ssh.password)
  await page.keyboard.press('Enter')
  await answer('SHA256:', 'Доверять и сохранить')
  await answer('Сервер сохранён', 'Закрыть')
  await page.getByText(`${ssh.username}@127.0.0.1:${ssh.port}`).waitFor()

  await press('Назад')
  await page.getByRole('button', { name: /^SSH-серверы · Склад/ }).waitFor()
})

test('what the service can’t connect yet says so, and keeps what was typed', async () => {
  await press(/^Meta Ads/)
  await page.getByText('Talvek пока не умеет подключать этот сервис').waitFor()
  await page.getByLabel('Название подключения').fill('Реклама')
  await page.getByLabel('Токен доступа').fill('abc')
  await page.keyboard.press('Enter')
  // The refusal comes after submitting, though a notice already stood above the fields; what was
  // typed must survive it.
  await answer('Этот сервис пока не подключается.', 'Закрыть')
  expect(await page.getByLabel('Название подключения').inputValue()).toBe('Реклама')
})

test('a database is connected once it lets us in, and what is known of it can be changed', async () => {
  const { port } = new URL(postgres.url('postgres'))
  await press('Назад')
  await press(/^База данных/)
  await press(/^PostgreSQL/)
  await page.getByLabel('Название подключения', { exact: true }).fill('Касса')
  await page.getByLabel('Адрес сервера').fill('127.0.0.1')
  await page.getByLabel('Порт базы').fill(port)
  await page.getByLabel('Логин базы').fill('postgres')
  await page.getByLabel('Пароль базы').fill('wrong')
  await page.getByLabel('Название базы').fill('postgres')
  await page.keyboard.press('Enter')
  await answer('База не приняла подключение', 'Закрыть')
  // Just the password is typed anew. The other fields have to be intact after the refusal, or this
  // second attempt would fail as well.
  await page.getByLabel('Пароль базы').fill('password')
  await page.keyboard.press('Enter')
  await answer('Сервис подключён', 'Открыть')

  await press(/^База данных · Касса/)
  await answer(`Порт базы данных: ${port}`, 'Изменить подключение')
  expect(await page.getByLabel('Порт базы').inputValue()).toBe(port)
  expect(await page.getByLabel('Пароль базы').inputValue()).toBe('')
})

test('a repository is connected by signing in there, while Talvek waits', async () => {
  const host = await startGitHost({ README: 'Магазин' })
  // This host starts later than the world, so its address joins the environment here, before the
  // connection is begun.
  Object.assign(process.env, {
    TALVEK_GITHUB_URL: host.url,
    TALVEK_GITHUB_CLIENT_ID: 'talvek',
    TALVEK_GITHUB_CLIENT_SECRET: 'secret',
  })
  await press('Назад')
  await press(/^GitHub/)
  await page.getByLabel('Название подключения').fill('Сайт')
  await page.getByLabel('владелец/название').fill('anna/shop')
  // Listening begins before Enter, since the response could otherwise arrive before anybody waits
  // for it.
  const begun = page.waitForResponse(/ai-connection-oauth/)
  await page.keyboard.press('Enter')
  const { authorizationUrl } = (await (await begun).json()) as { authorizationUrl: string }
  await page.getByRole('button', { name: 'Отмена' }).waitFor()

  const asked = new URL(authorizationUrl).searchParams
  // `state` ties the answer to the sign-in that was begun, so it goes back exactly as it stood in
  // the authorization address.
  const back = new URLSearchParams({ code: 'code of anna', state: asked.get('state')! })
  await fetch(`${asked.get('redirect_uri')}?${back}`) // as the browser does it
  await answer('Сервис подключён', 'Открыть')
  await page.getByRole('button', { name: /· Сайт/ }).waitFor()
  await host.close()
})

/**
 * What the model hands to `propose_room` further down. The two steps spell out only what differs;
 * `map` adds the fields they share and uses the title as the objective. 'brain_verify' depends on
 * 'look' by its key, so the two have to be renamed together.
 */
const team = {
  category: 'other',
  agentIds: ['ruvo-core-001'],
  connectionTypes: ['ssh-server', 'subscription-backend'],
  workflow: {
    title: 'Магазин',
    goal: 'Следить за магазином',
    description: '',
    trigger: { type: 'manual' },
    steps: [
      { key: 'look', title: 'Посмотреть', agentId: 'ruvo-core-001', dependsOn: [] },
      { key: 'brain_verify', title: 'Проверить', agentId: '', dependsOn: ['look'] },
    ].map((step) => ({
      ...step,
      objective: step.title,
      requiredCapabilities: [],
      connectionTypes: [],
      toolKeys: [],
      risk: 'low',
      approval: 'inherit',
      waitingFor: 'none',
    })),
  },
}

/** Asks, and the agent uses this tool on the service that it was told of; what came back is its answer. */
async function ask(text: string, tool: string, service: string, input: object) {
  // The model is asked twice for one question. First the last message is not from a tool, so it
  // calls the tool; then the tool's result is the last message, and its content becomes the reply
  // that the tests look for in the chat.
  model.say(({ messages, said }) => {
    const { role, content } = messages.at(-1)!
    if (role === 'tool') return `Вижу: ${content as string}`
    // The id is taken from the prompt, where the service stands as its name, its type in brackets
    // and "connectionId". If the room was not told of that service, nothing matches and the
    // destructuring throws.
    const [, connectionId] = new RegExp(`${service} \\([a-z-]+\\), connectionId ([0-9a-f-]+)`).exec(said)!
    return { calls: [{ tool, input: { connectionId, ...input } }], after: 300 }
  })
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).fill(text)
  await page.keyboard.press('Enter')
}
/**
 * A locator searches anew at each use, so one made before a reload still works after it.
 */
const message = (text: string) => page.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })

test('a room of the project works with its database and its server', async () => {
  // The same script serves the whole setup of the room: a prompt that contains the task gets the
  // proposed team, anything else a plain word.
  model.say(({ said }) =>
    said.includes('Следить') ? { calls: [{ tool: 'propose_room', input: team }] } : 'Готово',
  )
  await press('Назад')
  await press(/^Комнаты/)
  await press('Создать AI-комнату')
  await page.getByRole('textbox', { name: 'Задача' }).fill('Следить за магазином')
  await press('Продолжить')
  await page.getByText('Выбрано агентов: 1').waitFor()
  await press('Продолжить')
  await press('Продолжить')
  await page.getByRole('radio', { name: /^Работать и спрашивать/ }).click()
  await press('Создать и открыть чат')
  await page.getByRole('feed').getByText('С чего начнём?').waitFor()

  await ask('Сколько заказов оплачено?', 'database_read', 'Касса', { table: 'orders' })
  await message('paid 2').waitFor()
  await takePicture(page, 'an agent has read the database')

  // Counted before asking, so that the poll ends as soon as the model has this question. Reloading
  // earlier could drop the message before it was sent.
  const { length } = model.asked
  await ask('Покажи, что есть о Борисе', 'database_show', 'Касса', { search: 'Борис' })
  await expect.poll(() => model.asked.length).toBeGreaterThan(length)
  await page.reload() // whoever asked is gone before there is anything to show
  const record = message('boris@example.org')
  await record.waitFor()
  await takePicture(page, 'what stands there')
  expect(await record.textContent()).not.toContain('vera')

  await ask('Сервер жив?', 'server_command', 'Склад', { command: 'echo "Живее всех"', explanation: '' })
  await press('Проверить команду')
  await page.getByRole('dialog').getByRole('button', { name: 'Выполнить' }).click()
  const output = message('Живее всех')
  await output.waitFor()
  // Neither the reload nor the later command may have doubled the record, and the output appears
  // once as well.
  expect([await record.count(), await output.count()]).toEqual([1, 1])
})

test('a command runs on a server of one’s own after a second look, and shows no secrets', async () => {
  await page.goto(new URL('/server-terminal', page.url()).href)
  await describeServer('Дом', ssh.password)
  await answer('SHA256:', 'Доверять и сохранить')
  await answer('Сервер сохранён', 'Закрыть')
  // The server has been used by earlier tests, so what counts is that its list does not grow
  // before somebody confirms.
  const before = ssh.ran.length
  await page.getByLabel('Команда').fill('cd /usr && echo API_KEY=12345')
  await page.keyboard.press('Enter')
  const question = page.getByRole('dialog', { name: 'Выполнить эту команду?' })
  await question.getByText('$ cd /usr && echo API_KEY=12345').waitFor()
  expect(ssh.ran).toHaveLength(before)
  await question.getByRole('button', { name: 'Выполнить' }).click()
  await page.getByText('Готово · код выхода 0').waitFor()
  // The question shows the command in full, as one must see what will run; in the output the value
  // of API_KEY is replaced.
  await page.getByText('API_KEY=[REDACTED]').waitFor()
  // The `cd` inside the command is remembered as the folder of the terminal.
  await page.getByText('Текущая папка: /usr').waitFor()
})

test('a room that joins the project has its agent at work, and says where it comes from', async () => {
  await press('Назад')
  await press('Создать')
  await press(/^Комната с AI-агентами/)
  await press('Создать AI-комнату')
  await page.getByRole('feed').getByText('Опишите задачу').waitFor()
  // The steps that follow lead away from the chat and into the project; this address is the way
  // back.
  const chat = page.url()
  await press('Действия с чатом')
  await press(/^Информация об AI-комнате/)
  await press(/^Связанный проект/)
  await press(/^Лён и море/)
  await press(/^AI-агенты.*Аналитик данных/)
  await page.getByRole('heading', { name: 'Агенты проекта' }).waitFor()
  await page.getByRole('button', { name: /^Аналитик данных/ }).waitFor()
  await takePicture(page, 'project-agents')

  const steps = [{ title: 'Посчитать', objective: 'Продажи', agentId: 'ruvo-core-051', tools: [] }]
  // Three rounds, told apart by the prompt. At first neither phrase is there, so the model plans
  // one step; the prompt with 'Your step' gets the step's result; once that result is in the
  // prompt, the final answer follows. 'Your step' is checked first, so a step never gets the
  // closing sentence.
  model.say(({ said }) => {
    if (said.includes('Your step')) return 'Сорок платьев'
    return said.includes('Сорок платьев')
      ? 'Продано сорок платьев.'
      : { calls: [{ tool: 'plan', input: { summary: 'Посчитать продажи', steps } }] }
  })
  await page.goto(chat)
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).fill('Сколько продано?')
  await page.keyboard.press('Enter')
  await message('Продано сорок платьев.').waitFor()
})

test('a deleted project takes nobody back to it', async () => {
  await press('Проекты')
  await press(/^Лён и море/)
  await press('Удалить проект')
  await answer('Проект Лён и море', 'Удалить проект')
  await page.getByTestId('desktop-conversation-sidebar').waitFor()
  // The same button that led to the project before must now open the empty list, not the project
  // that is gone.
  await press('Проекты')
  await page.getByText('Проектов пока нет').waitFor()
})
