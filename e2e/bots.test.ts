// A stranger's program talks with people: Anna makes a bot, the example speaks for it, and Boris writes to it.
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { takePicture } from './pictures.ts'
import { ANNA, RUSSIAN } from './talk.ts'
import { openWorld, register, type World } from './world.ts'

const example = fileURLToPath(new URL('../examples/bot.js', import.meta.url))

/**
 * The tests hand these on: the first fills anna, token and program, the second boris, and the
 * third needs all four.
 */
let world: World
let anna: Page
let boris: Page
let program: ChildProcess
let token: string
let hasBrokenOff = false
beforeAll(async () => void (world = await openWorld()))
// The program is missing if the first test failed before starting it. It is stopped before the
// world, whose service it talks to.
afterAll(async () => {
  program?.kill()
  await world.close()
})
// Later tests need the token and pages of earlier ones, so after a failure they are skipped at
// once and don't wait for things that never come.
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// Once true it stays true: a skipped test is no failure, but ||= keeps it from clearing the mark.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Looks on Boris's side and matches part of an article, so his own words are found in the echo,
 * too. Waiting for an answer therefore needs its beginning, "Вы написали:", which his message
 * lacks.
 */
const said = (text: string) => boris.getByRole('feed').getByRole('article').filter({ hasText: text })

/**
 * The two variables are the whole environment the program is given; nothing is inherited. The
 * token has to be known by now. A second call replaces program, so the old process must have been
 * ended before.
 */
function startExample() {
  const env = { TALVEK_API: world.service.url, TALVEK_BOT_TOKEN: token }
  program = spawn(process.execPath, [example], { env, stdio: 'inherit' })
}

async function write(text: string) {
  await boris.getByRole('textbox', { name: 'Сообщение' }).fill(text)
  await boris.keyboard.press('Enter')
}

test('Anna makes a bot and copies its token for her program', async () => {
  anna = (await world.openPerson('anna', RUSSIAN)).page
  await register(anna, ANNA)
  await button(anna, 'Создать бота').click()
  const master = anna.getByRole('region', { name: 'Мастер ботов' }) // the list of chats has such a button, too
  await takePicture(anna, 'master')
  await master.getByRole('button', { name: 'Создать бота' }).click()
  await anna.getByLabel('Как будет называться ваш бот?').fill('Эхо')
  await anna.keyboard.press('Enter')
  await anna.getByLabel('Придумайте имя для поиска').fill('echo_bot')
  await anna.keyboard.press('Enter')
  await anna.getByText('@echo_bot').waitFor()
  await takePicture(anna, 'confirm')
  await master.getByRole('button', { name: 'Создать бота' }).click()
  await button(anna, 'Скопировать токен').click()
  await takePicture(anna, 'token')
  // she keeps it where she can paste
  const field = anna.getByLabel('Команда — необязательно')
  // Pasting into a field reads the token back from the clipboard, which also proves that the copy
  // button worked. Nothing is submitted.
  await field.focus()
  await anna.keyboard.press('ControlOrMeta+V')
  token = await field.inputValue()
  expect(token).toMatch(/^talvek_bot_/)
  startExample()
})

test('Boris opens its link, writes, and presses a button', async () => {
  const { page, openLink } = await world.openPerson('boris', RUSSIAN)
  boris = page
  await register(boris, { login: 'bear', password: 'boris-password', name: 'Борис' })
  await openLink('talvek://b/echo_bot')
  await boris.getByRole('heading', { name: 'Эхо' }).waitFor()
  await takePicture(boris, 'link')
  await button(boris, 'Начать').click()
  await said('Здравствуйте! Напишите мне.').waitFor()
  await write('Привет!')
  await said('Вы написали: Привет!').waitFor()
  await takePicture(boris, 'answered')
  await button(boris, 'Который час?').click()
  // The answer to a press comes as a status, not as an article in the feed. The pattern takes 9:05
  // as well as 14:05.
  await boris
    .getByRole('status')
    .getByText(/^\d+:\d\d/)
    .waitFor()
  await takePicture(boris, 'pressed')
})

test('a program that was killed answers when it is back, and ends when its token is replaced', async () => {
  program.kill('SIGSTOP') // what it is told now reaches it, and is never confirmed
  await write('Ты здесь?')
  // While the program stands still it can't echo, so exactly one article matches. Only then is it
  // killed; the new process has to answer what the old one never confirmed.
  await said('Ты здесь?').waitFor()
  program.kill('SIGKILL')
  startExample()
  await said('Вы написали: Ты здесь?').waitFor()

  // Listening starts before the token is replaced, or a quick exit could be missed. [1, null]
  // means that the program ended by itself with code 1; a kill would give a signal in place of
  // null.
  const ended = once(program, 'exit')
  await button(anna, 'Выпустить новый токен').click()
  expect(await ended).toEqual([1, null])
})
