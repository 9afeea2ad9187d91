// A room with agents: somebody writes there as in any chat, and gets an answer, a question or a plan.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { startScriptedModel } from '../supabase/functions/_brain/testing/model.ts'
import { befriend, type Friendship } from './friend.ts'
import { openWorld, type World } from './world.ts'

let model: Awaited<ReturnType<typeof startScriptedModel>>
let world: World
let people: Friendship
let page: Page
let hasBrokenOff = false

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  people = await befriend(world)
  page = people.anna.page
  await people.friend.createAiRoom('Осенняя коллекция', [people.annaId])
  await page
    .getByTestId('desktop-conversation-sidebar')
    .getByRole('button', { name: 'Осенняя коллекция', exact: true })
    .click()
})
afterAll(async () => {
  await people?.end()
  await world?.close()
  await model?.close()
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const message = (text: string) => page.getByRole('feed').locator('[data-bubble]').filter({ hasText: text })

async function write(text: string) {
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).fill(text)
  await page.keyboard.press('Enter')
  await message(text).waitFor()
}

test('what somebody writes is answered by the Brain, which is seen at work until then', async () => {
  model.say(() => ({ text: 'Весной больше всего заказов принесло **письмо**.', after: 1_500 }))
  await write('Что весной приносило заказы?')
  const row = page.getByRole('status').filter({ hasText: 'Talvek Brain' })
  await row.waitFor()
  const answer = message('Весной больше всего заказов принесло письмо.')
  await answer.waitFor()
  expect(await answer.textContent()).toContain('LLM · small')
  await row.waitFor({ state: 'detached' })
  expect(await answer.count()).toBe(1)
  expect(await page.getByRole('feed').textContent()).not.toContain('работает над задачей')
})
