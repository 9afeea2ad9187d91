// Five people talk, each in a window of their own.
import { afterAll, beforeAll, test } from 'vitest'
import { makeGroup } from './group.ts'
import { hears, keepConnections } from './hearing.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * Opens five windows, puts their people into one group and starts a call there. Whether they hear
 * each other is read from the statistics of each window's connections, not from the screen.
 */
let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world.close())

test('everybody in a call of five hears four; one leaves, and the others go on', async () => {
  const names = ['anna', 'boris', 'vera', 'gleb', 'dina']
  const everybody = await Promise.all(
    names.map(async (name) => {
      const { page } = await world.openPerson(name)
      // This takes hold from the next loading on, so the reload must follow, and both must come
      // before any call.
      await keepConnections(page)
      await page.reload()
      await register(page, { login: `${name}2026`, password: `${name}-password`, name })
      return page
    }),
  )
  const [anna, ...others] = everybody
  await makeGroup(
    anna,
    'Дача',
    names.slice(1).map((name) => `${name}2026`),
  )
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await Promise.all(others.map((page) => page.getByRole('button', { name: 'Accept' }).click()))
  await Promise.all(everybody.map((page) => hears(page, 4)))

  await anna.getByRole('button', { name: 'End' }).click()
  // Counts what still grows from now on, so sound that Anna sent before she left isn't taken for a
  // fourth voice.
  await Promise.all(others.map((page) => hears(page, 3)))
})
