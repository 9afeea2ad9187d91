// An agent of one's own: made, checked, published, given a model and bounds; others see it, and can't delete it.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { openWorld, register, type World } from './world.ts'

let world: World
let anna: Page
let boris: Page

beforeAll(async () => {
  world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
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
afterAll(() => world?.close())
let hasBrokenOff = false
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const stepIs = (page: Page, step: number) => page.getByText(`Шаг ${step} из 8`).waitFor()

test('an agent is made and published; one more change after the check asks for another', async () => {
  await press(anna, 'Мои AI-агенты')
  await press(anna, 'Создать AI-агента')
  await anna.locator('input:focus').fill('Мастер по тканям')
  await anna.getByLabel('Описание').fill('Считает расход ткани')
  await press(anna, 'Продолжить')
  await anna.getByLabel('Роль').fill('Подбирает ткани')
  await anna.getByLabel('Системные инструкции').fill('Отвечай коротко')
  for (const step of [3, 4, 5, 6]) {
    await press(anna, 'Продолжить')
    await stepIs(anna, step)
  }
  await press(anna, 'Проверить настройки')
  await anna.getByText('Настройки проверены').waitFor()
  await press(anna, 'Продолжить')
  await anna.getByRole('radio', { name: 'Месячная подписка' }).click()
  await anna.getByLabel('Цена').pressSequentially('12,50')
  await press(anna, 'Продолжить')

  await press(anna, 'Опубликовать агента')
  const question = anna.getByRole('alertdialog')
  await question.getByRole('button', { name: 'Проверить настройки' }).click()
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
  expect(
    await world.service.query(
      'select title, price_type, price_amount::float from public.ai_agent_listings where creator_id is not null',
    ),
  ).toEqual([{ title: 'Мастер по тканям', price_type: 'subscription', price_amount: 12.5 }])
})

test('its author chooses how its model is found, and how far it may go', async () => {
  await press(anna, /Мастер по тканям/)
  await press(anna, /^Модель AI/)
  await anna.getByRole('radio', { name: /^Динамическая/ }).click()
  await press(anna, 'Сохранить')
  await press(anna, 'Сохранено')
  await press(anna, 'Назад')
  await press(anna, /^Разрешения/)
  await anna.getByRole('radio', { name: /^Только советовать/ }).click()
  await press(anna, 'Сохранить')
  await anna.getByRole('button', { name: 'Сохранено' }).waitFor()
  await press(anna, 'Назад')
  await anna.getByRole('button', { name: /^Модель AI.*Динамическая/ }).waitFor()
  expect(
    await world.service.query(
      `select strategy, permission_ceiling->>'messages' as messages from public.ai_agent_model_preferences
       join public.ai_user_agent_instances using (template_id)`,
    ),
  ).toEqual([{ strategy: { mode: 'dynamic' }, messages: 'blocked' }])
})

test('somebody else sees it and can’t delete it; its author can', async () => {
  await boris.goto(new URL(new URL(anna.url()).pathname, boris.url()).href)
  await boris.getByRole('heading', { name: 'Мастер по тканям' }).waitFor()
  await boris.getByText('Сообщество').waitFor()
  expect(await boris.getByRole('button', { name: 'Удалить моего агента' }).count()).toBe(0)

  await press(anna, 'Удалить моего агента')
  await anna.getByRole('alertdialog').getByRole('button', { name: 'Удалить моего агента' }).click()
  await anna.getByRole('heading', { name: 'Официальные агенты Talvek' }).waitFor()
  await anna.getByText('Мастер по тканям').waitFor({ state: 'detached' })
  await boris.reload()
  await boris.getByText('Агент недоступен').waitFor()
})
