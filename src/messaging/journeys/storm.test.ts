import { expect, test } from 'vitest'

import { createRandom, type Fate } from '../testing/index.ts'
import { createWorld, soon, type Somebody } from './world.ts'

const world = createWorld()

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const named = (name: string, count: number) => Array.from({ length: count }, (_, index) => `${name} ${index}`)

async function wholeHistory(one: Somebody, id: string) {
  const texts = (await one.loadAllConversationMessages(id)).map(({ plaintext }) => plaintext)
  return { a: texts.filter((text) => text.startsWith('a')), b: texts.filter((text) => text.startsWith('b')) }
}

test('through storms and sudden ends every text arrives once, in order', { timeout: 120_000 }, async () => {
  const seed = Number(process.env.STORM_SEED) || Date.now() % 1_000_000
  console.info(`storm ${seed}`)
  const chance = createRandom(seed)
  let [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())

  const weather = (): Fate => {
    const dice = chance()
    return dice < 0.1 ? 'drop' : dice < 0.2 ? 'loseAnswer' : dice < 0.4 ? Math.round(chance() * 150) : 'pass'
  }
  const blow = (one: Somebody) =>
    one.person.network.decide((url) => (url.includes('/auth/') ? 'pass' : weather()))
  const restart = async (one: Somebody) => {
    one.close()
    const again = await world.arriveAs(await one.person.restart())
    blow(again)
    return again
  }
  blow(anna)
  blow(boris)
  for (let n = 0; n < 60; n += 1) {
    // In safe hands once the promise ends: from then on nothing may lose the text.
    await Promise.all([anna.sendText(id, `a ${n}`), boris.sendText(id, `b ${n}`)])
    if (chance() < 0.05) anna = await restart(anna)
    if (chance() < 0.05) boris = await restart(boris)
    if (chance() < 0.05) anna.person.network.setOnline(chance() < 0.5)
    if (chance() < 0.2) await pause(chance() * 100)
  }

  for (const { person } of [anna, boris]) {
    person.network.decide(() => 'pass')
    person.network.setOnline(true)
    person.appState.tell('online')
  }
  const expected = { a: named('a', 60), b: named('b', 60) }
  for (const one of [anna, boris]) {
    await one.open(id)
    await soon(async () => expect(await wholeHistory(one, id)).toEqual(expected))
  }
})

test('500 texts written offline arrive in the order written', { timeout: 120_000 }, async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  anna.person.network.setOnline(false)
  const texts = named('a', 500)
  await Promise.all(texts.map((text) => anna.sendText(id, text)))
  expect(anna.texts(id)).toEqual(texts)
  const misplaced = new Set<string>()
  anna.store.subscribe(() => {
    const numbers = anna.texts(id).map((text) => Number(text.slice(2)))
    for (const [at, number] of numbers.entries()) if (number < numbers[at - 1]) misplaced.add(`${number}`)
  })
  anna.person.network.setOnline(true)
  anna.person.appState.tell('online')
  const deadline = Date.now() + 60_000
  while (boris.getConversation(id)?.lastMessage !== texts.at(-1) && Date.now() < deadline) await pause(100)
  expect((await wholeHistory(boris, id)).a).toEqual(texts)
  expect((await wholeHistory(anna, id)).a).toEqual(texts)
  expect([...misplaced]).toEqual([])
})
