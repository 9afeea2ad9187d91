// A group from its first day on: who is in it talks, looks after it, leaves it.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { makeGroup } from './group.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * One long story in three windows: a group is made, talked in, renamed, and loses a member twice,
 * once by removal and once by her own choice. The steps depend on each other, because windows stay
 * on the screen where an earlier step left them, and changes made in one are awaited in the
 * others. Small helpers find chats, headers and members by the names people see.
 */
let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world.close())

/**
 * The exact name matters after the renaming, as the new title begins with the old one.
 */
const chat = (page: Page, title: string) =>
  page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: title, exact: true })
const header = (page: Page, title: string) => page.locator('header').getByRole('button', { name: title })
/**
 * Finds the row by the profile button inside it, so that a role can be looked for beside the right
 * name.
 */
const member = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByRole('button', { name: `Открыть профиль ${name}` }) })

/**
 * Doesn't wait until the message is sent; the tests look for its bubble instead.
 */
async function write(page: Page, text: string) {
  await page.locator('#ruvo-composer-input').fill(text)
  await page.keyboard.press('Enter')
}

test('three people share a group; one becomes an admin and renames it, one is sent away, returns and leaves', async () => {
  const [anna, boris, vera] = await Promise.all(
    [
      { login: 'anna2026', name: 'Анна' },
      { login: 'bear', name: 'Борис' },
      { login: 'vera_v', name: 'Вера' },
    ].map(async ({ login, name }) => {
      const { page } = await world.openPerson(login)
      await register(page, { login, name, password: `${login}-password` })
      return page
    }),
  )
  const everybody = [anna, boris, vera]

  // The title is typed with spaces around it, and makeGroup looks for it without them.
  await makeGroup(anna, ' Поход ', ['bear', 'vera_v'])
  await Promise.all([boris, vera].map((page) => chat(page, 'Поход').click()))
  const words = ['Кто берёт котелок?', 'Котелок за мной', 'Чай тоже есть']
  for (const [index, page] of everybody.entries()) await write(page, words[index])
  // Nine waits in all: each of the three windows has to show all three messages, its own among
  // them.
  for (const page of everybody)
    for (const text of words) await page.locator('[data-bubble]', { hasText: text }).waitFor()

  await header(anna, 'Поход').click()
  await anna.getByRole('button', { name: 'Управление участником Борис' }).click()
  await anna.getByRole('button', { name: 'Сделать администратором' }).click()
  await member(anna, 'Борис').getByText('Администратор').waitFor()

  await header(boris, 'Поход').click()
  await boris.getByRole('button', { name: 'Переименовать группу' }).click()
  await boris.getByRole('textbox').fill('Поход на Ладогу')
  await boris.getByRole('button', { name: 'Сохранить' }).click()
  await boris.getByRole('heading', { name: 'Поход на Ладогу' }).waitFor()
  // Anna's window has shown the group's details since she made Boris an admin, so the new title
  // must appear there without a click.
  await anna.getByRole('heading', { name: 'Поход на Ладогу' }).waitFor()
  await chat(vera, 'Поход на Ладогу').waitFor()

  // The owner sends somebody away who is just looking at the group; an admin brings them back.
  await header(vera, 'Поход на Ладогу').click()
  await vera.getByRole('heading', { name: 'Group info' }).waitFor()
  await anna.getByRole('button', { name: 'Управление участником Вера' }).click()
  // Two dialogs in turn have a button of the same name: first the one about Vera, then the
  // question whether to go through with it.
  for (const name of ['Вера', 'Удалить участника?']) {
    await anna.getByRole('dialog', { name }).getByRole('button', { name: 'Удалить из группы' }).click()
  }
  // The group was her one chat, so her list is empty now, although she had its details open.
  await vera.getByText('Your chats will appear here').waitFor()

  await boris.getByRole('button', { name: 'Пригласить участника' }).click()
  // Typed without choosing a field, so the search must have the focus already. Part of the login
  // is enough to find her.
  await boris.keyboard.type('@vera')
  await boris.getByRole('button', { name: '@vera_v' }).click()
  await chat(vera, 'Поход на Ладогу').click()
  await write(vera, 'Я снова тут')
  // Boris still has the details open and must return to the chat before a bubble can be seen.
  await boris.getByRole('button', { name: 'Назад к чату' }).click()
  await boris.locator('[data-bubble]', { hasText: 'Я снова тут' }).waitFor()

  // In a narrow window the list and the chat take turns, so Vera goes back to the list first.
  // There a press held for half a second brings up the way to leave.
  await vera.setViewportSize({ width: 600, height: 800 })
  await vera.getByRole('button', { name: 'Back' }).click()
  await vera.getByRole('button', { name: 'Поход на Ладогу' }).click({ delay: 500 })
  await vera.getByRole('button', { name: 'Покинуть группу' }).click()
  // Exact, because the button before it begins with the same word.
  await vera.getByRole('button', { name: 'Покинуть', exact: true }).click()
  await vera.getByText('Your chats will appear here').waitFor()
  await anna.getByRole('heading', { name: 'Participants 2' }).waitFor()
  // Sorted, so the order of the rows doesn't matter, and matched in part, since a row may say more
  // than the name.
  expect((await anna.getByRole('listitem').allInnerTexts()).toSorted()).toEqual([
    expect.stringContaining('Анна'),
    expect.stringContaining('Борис'),
  ])
})
