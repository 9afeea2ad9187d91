/*
 * Holds a signed-in start to a ceiling on the packed scripts and styles it asks for before the
 * chat is drawn, and to one module from the AI folder. When the ceiling breaks, the message names
 * the sixty heaviest modules.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { MOST_KB, openRestarts } from './restart.ts'

let people: Awaited<ReturnType<typeof openRestarts>>
beforeAll(async () => void (people = await openRestarts()))
afterAll(() => people.close())

test('the chat that one left is drawn before anything is loaded that it can do without', async () => {
  const { files } = await people.restart()
  const { kB, modules } = people.weigh(files)
  const heaviest = modules.slice(0, 60).map((module) => `${module.kB.toFixed(1)} kB ${module.name}`)
  expect(kB, `loaded by then, the heaviest first:\n${heaviest.join('\n')}\n`).toBeLessThanOrEqual(MOST_KB)
  const ofAiRooms = modules.map(({ name }) => name).filter((name) => name.startsWith('src/ai/'))
  expect(ofAiRooms).toEqual(['src/ai/AiProvider.tsx']) // they are switched off: nothing but their door is there
})
