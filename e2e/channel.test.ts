// A closed channel, told in the windows of two people: its owner, and a neighbour who was sent an invitation. A
// stranger who knows every address of it sees none of it.
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { register as registerAlone } from '../dev/service/tests/person.ts'
import { createCloudClient } from '../src/cloud/client/client.ts'
import { storageKeys } from '../src/page/storage/keys.ts'
import type { CloudMethod, CloudParams } from '../supabase/functions/_cloud/contract.ts'
import { takePicture } from './pictures.ts'
import { ANNA, RUSSIAN } from './talk.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * The last word but one is what the stranger searches for later, so an empty answer there means
 * that the channel is hidden from them, not that nothing has such a name.
 */
const NAME = 'Дом на Речной, 14'
/**
 * Two rounds take 30 seconds, so 40 still pass when a change has just missed one.
 */
const PASSING = { timeout: 40_000 } // the list of channels is asked for every 15 seconds
const PLAN = 'План двора: две сосны и скамейка'

/**
 * Boris's app gets this as its HOME, so what he downloads lands under it and can be read back from
 * disk.
 */
const home = mkdtempSync(join(tmpdir(), 'talvek-home-'))
/**
 * The tests share all of this and have to run in order: the first fills in `anna` and
 * `invitation`, the second `boris`, and the later ones go on in the same two windows.
 */
let world: World
let anna: Page
let boris: Page
let invitation: string
let hasBrokenOff = false
beforeAll(async () => void (world = await openWorld({ direct: true })))
// The world closes first, because Boris's app lives in `home` until then.
afterAll(async () => {
  await world.close()
  rmSync(home, { recursive: true, force: true })
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// Once true it stays true: a skipped test has another state than 'fail', and a plain assignment
// would let the story go on after a gap.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const channelIn = (page: Page) =>
  page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: NAME })
const posts = (page: Page) => page.getByRole('feed', { name: 'Сообщения' })
/**
 * The address of an open channel ends in its id: '/x/y' gives 'y'. `split` returns at least one
 * piece, so `at(-1)` is there.
 */
const idIn = (page: Page) => new URL(page.url()).pathname.split('/').at(-1)!

/**
 * Returns only when the text stands in the feed, so the words still in the field don't count. The
 * text must be new to that feed, as two matches would make the wait fail.
 */
async function publish(page: Page, text: string) {
  await page.getByLabel('Сообщение', { exact: true }).fill(text)
  await press(page, 'Отправить')
  await posts(page).getByText(text).waitFor()
}

test('Anna makes a closed channel and an invitation to it', async () => {
  ;({ page: anna } = await world.openPerson('anna', RUSSIAN))
  await register(anna, ANNA)
  await press(anna, 'Создать канал')
  await anna.getByLabel('Название канала').fill(NAME)
  // A name alone isn't enough: the button stays off until a kind of channel is chosen too. The
  // same words opened this form a moment ago.
  expect(await anna.getByRole('button', { name: 'Создать канал' }).isDisabled()).toBe(true)
  await press(anna, /^Закрытый/)
  await takePicture(anna, 'new channel')
  await press(anna, 'Создать канал')

  // After this press the invitation comes out as one with approval, which is why Boris has to wait
  // in the next test.
  await press(anna, 'Прямое вступление по ссылке')
  await press(anna, 'Создать приглашение')
  await anna.getByText('С одобрением', { exact: true }).waitFor()
  await press(anna, 'Скопировать приглашение')
  // The clipboard is read by pasting it into a field that happens to be there. Nobody is looked
  // up.
  const field = anna.getByLabel('Найдите по имени пользователя')
  await field.press('ControlOrMeta+v')
  invitation = await field.inputValue()
  expect(invitation).toMatch(/\/j\/[0-9a-f-]{36}$/)
})

test('Boris comes by the link, and waits until she lets him in', async () => {
  mkdirSync(join(home, 'Downloads'))
  const link = `talvek://j/${invitation.split('/').at(-1)}`
  ;({ page: boris } = await world.openPerson('boris', { env: { ...RUSSIAN.env, HOME: home }, args: [link] }))
  // He has no account yet, so the way to the channel must be stored before he registers. A missing
  // key gives null, and the wait goes on.
  await boris.waitForFunction((key) => localStorage.getItem(key), storageKeys.pendingRoute) // kept for later
  // One field is shown after another, and Enter leads on to the next, so the order of the pairs
  // matters.
  for (const [field, text] of [
    ['username', 'bear'],
    ['new-password', 'boris-password'],
    ['given-name', 'Борис'],
  ]) {
    await boris.locator(`input[autocomplete=${field}]`).fill(text)
    await boris.keyboard.press('Enter')
  }
  await press(boris, 'Присоединиться')
  await boris.getByText('Заявка отправлена. Дождитесь одобрения администратора.').waitFor()
  await takePicture(boris, 'asked to join')
  await press(boris, '‹ Назад')

  // Remembered before she leaves, to prove that the entry in her list leads back to the same
  // channel.
  const channel = idIn(anna)
  await press(anna, '‹ Назад')
  await channelIn(anna).click(PASSING)
  expect(idIn(anna)).toBe(channel)
  await press(anna, 'Управление каналом')
  await press(anna, 'Одобрить')
  await anna.getByText('Борис').waitFor()
  await press(anna, '‹ Назад')
})

test('he reads a post and opens its file', async () => {
  // The wait for the file chooser begins together with the press; begun after it, it could miss
  // the event.
  const [chooser] = await Promise.all([
    anna.waitForEvent('filechooser'),
    press(anna, 'Добавить фото или файл'),
  ])
  await chooser.setFiles({ name: 'двор.txt', mimeType: 'text/plain', buffer: Buffer.from(PLAN) })
  await anna.getByText('Прикреплено файлов: 1').waitFor()
  await publish(anna, 'Так будет выглядеть двор')

  // His list has to learn first that he was let in, hence the long limit.
  await channelIn(boris).click(PASSING)
  await posts(boris).getByText('Так будет выглядеть двор').waitFor()
  await takePicture(boris, 'a post')
  await press(boris, 'Файл · открыть')
  const saved = join(home, 'Downloads/двор.txt')
  // Gives false until the file exists. A file written only in part differs from PLAN, so the poll
  // goes on until it is whole.
  await expect.poll(() => existsSync(saved) && readFileSync(saved, 'utf8'), PASSING).toBe(PLAN)
  expect(await boris.getByRole('button', { name: 'Отправить' }).count()).toBe(0)
})

test('a stranger who knows every address sees none of it', async () => {
  const { client } = await registerAlone(world.service, 'stranger')
  const cloud = createCloudClient({ backend: client, fetch, origin: world.service.url })
  const chat_id = idIn(anna)
  // Taken straight from the database, past all rights, so the refusals below concern real ids. The
  // channel has one post by now, and its one file comes first.
  const [{ id: message_id, media }] = await world.service.query<{ id: string; media: { file_id: string }[] }>(
    'select id, media from cloud.messages where chat_id = $1',
    [chat_id],
  )
  const [{ file_id }] = media

  // The mapped type ties each method to its own parameters, so a wrong field fails the type check.
  const asked: { [M in CloudMethod]?: CloudParams<M> } = {
    getChat: { chat_id },
    history: { chat_id },
    read: { chat_id },
    subscribe: { chat_id },
    getFile: { file_id },
    sendMessage: { chat_id, text: 'Я тут', entities: [] },
    deleteMessage: { chat_id, message_id },
    'channels.members': { chat_id },
    'channels.invites': { chat_id },
    getChatJoinRequests: { chat_id },
  }
  // `Object.entries` loses that tie, so the casts only quiet the types; the real method is what is
  // called. Its name is the message of a failed check, and a refusal has to say something.
  for (const [method, params] of Object.entries(asked))
    await expect(cloud.call(method as 'getChat', params as { chat_id: string }), method).rejects.toThrow(/\S/)
  // The stranger's own valid token goes along, so the file isn't refused merely for want of
  // signing in.
  const file = await fetch(`${world.service.url}/v1/files/${file_id}`, {
    headers: { Authorization: `Bearer ${(await client.auth.getSession()).data.session!.access_token}` },
  })
  expect(file.ok).toBe(false)
  // These two don't refuse: they answer, with nothing in it.
  expect(await cloud.call('search', { query: 'Речной' })).toEqual([])
  expect(await cloud.call('inbox', {})).toEqual([])
})

test('he may publish until she takes the right away, and is out when she bans him', async () => {
  await press(anna, 'Управление каналом')
  await anna.getByLabel('Найдите по имени пользователя').fill('bear')
  await press(anna, /@bear/)
  await press(anna, 'Публикация')
  await press(anna, 'Сохранить права')
  // Filling waits for the field to appear, and so for the new right to reach his window.
  await publish(boris, 'Скамейку привезут в среду')

  await press(anna, 'Отозвать все права')
  await boris.getByText('Публикации создают администраторы канала.').waitFor()

  await press(anna, 'Удалить и запретить вступление')
  // The open feed goes first. The entry in the list may take another round, so it gets the longer
  // limit.
  await posts(boris).waitFor({ state: 'detached' })
  await takePicture(boris, 'banned')
  await channelIn(boris).waitFor({ state: 'detached', ...PASSING })
})
