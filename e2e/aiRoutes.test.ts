// Where the AI platform's addresses lead, and that one comes back from there to where one was.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { openWorld, register, type World } from './world.ts'

/**
 * One room and one project serve all tests. Their ids are known only after beforeAll, while the
 * tables of test.each are built earlier, when the file is loaded. That is why the tables say ROOM
 * and PROJECT, and open puts the ids in.
 */
let world: World
let page: Page
let room: string
let project: string

// Anna has to be registered before the project is inserted, since its owner is looked up by her
// handle. Without that row the insert returns nothing, and taking the id fails.
beforeAll(async () => {
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  ;({ page } = await world.openPerson('anna', { env: { LANGUAGE: 'ru' } }))
  await register(page, { login: 'anna2026', password: 'anna-password', name: 'Анна' })
  await page.getByRole('button', { name: 'Создать', exact: true }).click()
  await page.getByRole('button', { name: /^Комната с AI-агентами/ }).click()
  await page.getByRole('button', { name: 'Создать AI-комнату' }).click()
  await page.getByRole('feed').getByText('Опишите задачу').waitFor()
  // The id is the last part of the chat's path, so /chat/abc gives abc. It is read only once the
  // feed shows its first words, when the address is already the chat's.
  room = pathOf(page).split('/').at(-1)!
  ;[{ id: project }] = await world.service.query<{ id: string }>(
    `insert into public.ai_projects (owner_id, name) select id, 'Лён и море' from public.profiles
     where handle = 'anna2026' returning id`,
  )
})
afterAll(() => world?.close())
// also after an address that led nowhere
beforeEach(async () => {
  // A test that came back to the chat leaves nothing to do. Otherwise the page is loaded afresh,
  // so one failed address doesn't spoil the next.
  if (pathOf(page) !== chat()) await page.goto(new URL(chat(), page.url()).href)
})

const pathOf = (of: Page) => new URL(of.url()).pathname
/**
 * A function, because room is still undefined when this line runs.
 */
const chat = () => `/chat/${room}`

/** Opens a screen above the current one, as the browser's own way forward does. */
const open = (address: string) =>
  page.evaluate(
    (to) => {
      // Each entry carries the screens below it. From /chat/abc without any state, the new entry
      // gets below: [{ key: 'first', path: '/chat/abc' }]. A second screen opened on top would get
      // two. All this runs in the browser, so the address is passed in, already filled.
      const { key, below } = history.state ?? { key: 'first', below: [] }
      const state = { key: crypto.randomUUID(), below: [...below, { key, path: location.pathname }] }
      history.pushState(state, '', to)
      // pushState changes the address without telling anybody. Without this event the page would
      // go on showing the old screen under the new address.
      dispatchEvent(new PopStateEvent('popstate', { state }))
    },
    address.replace('ROOM', room).replace('PROJECT', project),
  )

/**
 * The agents' addresses take this id as it stands; those of the marketplace put another prefix
 * before it, as in /marketplace/ruvo-ruvo-core-021.
 */
const AGENT = 'ruvo-core-021'

// Each row is an address and the main heading expected there. Several addresses share a heading:
// /browser-sessions and /connections both lead to the list of projects.
test.each([
  ['/agents', 'AI-агенты'],
  ['/agents/create', 'Создание AI-агента'],
  [`/agents/${AGENT}`, 'Профиль AI-агента'],
  [`/agents/${AGENT}/activity`, 'Активность'],
  [`/agents/${AGENT}/model`, 'Модель AI'],
  [`/agents/${AGENT}/permissions`, 'Разрешения'],
  [`/agents/${AGENT}/provider`, 'Ваш AI-провайдер'],
  [`/agents/${AGENT}/settings`, 'Настройки'],
  ['/ai-rooms/create', 'Создать AI-комнату'],
  ['/browser-sessions', 'Проекты'],
  ['/connections', 'Проекты'],
  ['/creator', 'Студия создателя'],
  ['/creator/agents', 'Студия создателя'],
  [`/creator/agents/${AGENT}`, 'Настройки'],
  ['/creator/analytics', 'Студия создателя'],
  ['/creator/earnings', 'Студия создателя'],
  ['/marketplace', 'Маркетплейс AI-агентов'],
  [`/marketplace/ruvo-${AGENT}`, 'Карточка AI-агента'],
  [`/marketplace/ruvo-${AGENT}/install`, 'Установка агента'],
  ['/new-ai-room', 'Новая AI-комната'],
  ['/projects', 'Проекты'],
  ['/projects/create', 'Создать проект'],
  ['/projects/PROJECT', 'Лён и море'],
  ['/projects/PROJECT/activity', 'Активность'],
  ['/projects/PROJECT/browser-sessions', 'Браузерные сессии'],
  ['/projects/PROJECT/connections', 'Подключения'],
  ['/projects/PROJECT/connections/gmail', 'Почта'],
  ['/projects/PROJECT/connections/ssh-server', 'SSH-серверы проекта'],
  ['/projects/PROJECT/rooms', 'Комнаты'],
  ['/rooms/ROOM/agents', 'AI-агенты'],
  ['/rooms/ROOM/automation', 'Автоматизация'],
  ['/rooms/ROOM/brain', 'Talvek Brain'],
  ['/rooms/ROOM/brain/model', 'Talvek Brain · модель комнаты'],
  ['/rooms/ROOM/info', 'Информация об AI-комнате'],
  ['/rooms/ROOM/members', 'Участники'],
  ['/rooms/ROOM/project', 'Связанный проект'],
  ['/server-terminal', 'Серверы и SSH'],
])('%s opens "%s", and the way back leads to where one was', async (address, title) => {
  await open(address)
  // The match has to be exact, or "Talvek Brain" would also be found in the heading of the room's
  // model screen, which begins with the same words.
  await page.getByRole('heading', { level: 1, name: title, exact: true }).waitFor({ timeout: 10_000 })
  await page.getByRole('button', { name: 'Назад', exact: true }).click({ timeout: 10_000 })
  await expect.poll(() => pathOf(page)).toBe(chat())
})

/**
 * Has the form of a real id but belongs to nothing. The table below also tries x, which doesn't
 * even have the form; both have to end in the same words.
 */
const NOBODYS = '00000000-0000-4000-8000-000000000000'

// The two inner lists make one row for each part, the empty one standing for the main screen:
// '/activity' becomes /agents/…/activity. A new screen of an agent or a project needs only its
// part added.
test.each([
  ...['', '/activity', '/model', '/permissions', '/settings'].map((part) => [
    `/agents/${NOBODYS}${part}`,
    'Агент недоступен',
  ]),
  [`/marketplace/${NOBODYS}`, 'Агент недоступен'],
  [`/marketplace/${NOBODYS}/install`, 'Агент недоступен'],
  ...['', '/activity', '/browser-sessions', '/connections', '/connections/gmail', '/rooms'].map((part) => [
    `/projects/${NOBODYS}${part}`,
    'Проект не найден',
  ]),
  [`/server-terminal?projectId=${NOBODYS}`, 'Проект не найден'],
  ['/projects/x', 'Проект не найден'],
  ['/projects/x/connections', 'Проект не найден'],
])('%s says "%s"', async (address, word) => {
  await open(address)
  await page.getByRole('heading', { name: word }).waitFor({ timeout: 10_000 })
  await page.getByRole('button', { name: 'Назад', exact: true }).click({ timeout: 10_000 })
  await expect.poll(() => pathOf(page)).toBe(chat())
})

test('whoever opens a room that is not theirs comes to their chats', async () => {
  for (const part of ['agents', 'automation', 'brain', 'brain/model', 'info', 'members', 'project']) {
    await open(`/rooms/${NOBODYS}/${part}`)
    // The address already holds the foreign id when open returns, so this can't pass on the
    // address from before. Where exactly one lands is left open here; the sidebar after the loop
    // shows that it is the list of chats.
    await expect.poll(() => pathOf(page)).not.toContain(NOBODYS)
  }
  await page.getByTestId('desktop-conversation-sidebar').waitFor()
})

test('a room is its chat, and a sign-in elsewhere ends where it began', async () => {
  // Neither address has a screen of its own: both have to end at the chat from which they were
  // opened.
  await open('/oauth/callback')
  await expect.poll(() => pathOf(page)).toBe(chat())
  await open('/rooms/ROOM')
  await expect.poll(() => pathOf(page)).toBe(chat())
  await page.getByRole('feed').getByText('Опишите задачу').waitFor()
})
