// What agents ask and plan stands above the composer: it moves nobody who reads, and hides nothing of itself.
import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startPlayground } from '../dev/playground/index.ts'
import type { BrainTaskSnapshot } from '../supabase/functions/_brain/rules/wire.ts'
import { takePicture } from './pictures.ts'

/**
 * Both tests share one page and leave it as it is, so the second starts from the scrolled chat and
 * the last card of the first.
 */
let playground: Awaited<ReturnType<typeof startPlayground>>
let page: Page
beforeAll(async () => {
  process.env.VITE_TALVEK_AI_PLATFORM_ENABLED = '1'
  playground = await startPlayground()
  page = await playground.open({ agents: true, chats: 3, messages: 60 }, { width: 900, height: 620 }) // the smallest
  await page.getByRole('button', { name: /Claude Sonnet/ }).waitFor() // agents' code is there
})
afterAll(() => playground.close())

/**
 * Raised before each snapshot and shared by the tests: the first one told carries 1, and no two
 * for the task "letter" carry the same number.
 */
let revision = 0
/** Asked of one's own task, which goes on with each word of it. */
async function tell(status: BrainTaskSnapshot['runtime']['status'], more: Partial<BrainTaskSnapshot> = {}) {
  const runtime = {
    version: '3',
    taskId: 'letter',
    planVersion: 1,
    budgetEur: 1,
    usage: { estimatedCostEur: 0 },
  }
  // What a test passes as `more` is spread last and replaces the empty defaults: `plan` brings its
  // own `finalAnswer`, a question leaves it empty.
  const task = { agents: [], finalAnswer: '', runtime: { ...runtime, status, revision: ++revision }, ...more }
  // The function runs inside the page and sees nothing of this module, so the task travels as a
  // serialised argument.
  await page.evaluate(
    (told) => (globalThis as unknown as { agents: { tell(tasks: unknown[]): void } }).agents.tell([told]),
    task,
  )
}
/**
 * The number of options is also the version and the task revision, so `question(3)` and
 * `question(9)` count as different askings of the same "who". Ids start at 0 and labels at 1:
 * three options give ids 0 to 2 under labels 1 to 3.
 */
const question = (options: number) => ({
  inputRequest: {
    taskId: 'letter',
    questionId: 'who',
    version: options,
    taskRevision: options,
    kind: 'multiple' as const,
    question: 'Кому отправить письмо?',
    options: Array.from({ length: options }, (_, at) => ({ id: `${at}`, label: `Группа ${at + 1}` })),
  },
})
const plan = {
  plan: { summary: 'Письмо о предзаказе', steps: [] },
  review: { id: 'plan', kind: 'plan' as const, planVersion: 1, scopeHash: '', expired: false },
  finalAnswer: 'Собрать адреса, написать письмо и проверить ссылки.\n'.repeat(20),
}

/** Its middle is what a press there would meet. */
const isUncovered = (part: Locator) =>
  part.evaluate((element) => {
    // Both calls count from the corner of the viewport. A point outside it yields null, and
    // `contains(null)` is false, so a part that has left the view counts as covered. In a window
    // 620 high, a button at y 610 with height 40 has its middle at 630 and fails. The label inside
    // a button passes, being contained in it.
    const { x, y, width, height } = element.getBoundingClientRect()
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  })

test('whoever reads further up stays there while agents work, ask and propose a plan', async () => {
  // The wheel turns whatever lies under the pointer, so the pointer goes over the messages first.
  await page.mouse.move(620, 200)
  await page.mouse.wheel(0, -500)
  const read = page.locator('article').nth(40)
  // Rounded to whole pixels, so a shift by a fraction doesn't count as a move.
  const place = () => read.evaluate((row) => Math.round(row.getBoundingClientRect().top))
  await page.waitForTimeout(300) // the wheel runs out
  // Measured before the first word of the task, so both later comparisons cover all that has
  // appeared since.
  const before = await place()
  await tell('running')
  await page.getByRole('button', { name: 'Остановить' }).waitFor()
  await tell('waiting_input', question(3))
  await page.getByText('Кому отправить письмо?').waitFor()
  expect(await place()).toBe(before)
  await tell('waiting_approval', plan)
  await page.getByText('Письмо о предзаказе').waitFor()
  expect(await place()).toBe(before)
})

test('however long a plan or a question is, its name, its buttons and the field for an own answer are in view', async () => {
  await tell('waiting_approval', plan)
  const confirm = page.getByRole('button', { name: 'Подтвердить план' })
  await confirm.waitFor()
  expect(await isUncovered(confirm)).toBe(true)
  expect(await isUncovered(page.getByRole('heading', { name: 'Письмо о предзаказе' }))).toBe(true)
  await takePicture(page, 'a long plan')

  await tell('waiting_input', question(9))
  const answer = page.getByRole('button', { name: 'Ответить' })
  await answer.waitFor()
  expect(await isUncovered(answer)).toBe(true)
  // The field for an own answer is looked for after this press, with all nine options still
  // belonging to the question.
  await page.getByRole('button', { name: 'Свой вариант' }).click()
  expect(await isUncovered(page.getByRole('textbox', { name: 'Свой ответ' }))).toBe(true)
  await takePicture(page, 'an own answer to a long question')
})
