/*
 * Puts the messenger under random trouble and large numbers, and checks that it settles in the
 * right state. A seeded random source decides both the deeds and the fate of each request; blow
 * sets the bad weather and calm ends it. Final comparisons come only after calm, and are repeated
 * within a time limit because the outboxes still have to empty. While the storm lasts, errors and
 * odd states are allowed; what counts is the end.
 */
import { expect, test } from 'vitest'

import { createRandom, type Fate } from '../testing/index.ts'
import { createWorld, soon, type Somebody } from './world.ts'

const world = createWorld()

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const named = (name: string, count: number) => Array.from({ length: count }, (_, index) => `${name} ${index}`)

function seeded() {
  // The seed is printed so that a failed run can be started again with the same random numbers
  // through STORM_SEED. Timing still differs between runs. Without a usable value, 0 included, the
  // clock gives a seed below 1,000,000.
  const seed = Number(process.env.STORM_SEED) || Date.now() % 1_000_000
  console.info(`storm ${seed}`)
  return createRandom(seed)
}

/**
 * A tenth of the requests is dropped, a tenth is carried out but loses its answer, a fifth gets a
 * number up to 150 and the rest pass. A dice of 0.25 followed by a draw of 0.5 gives 75. Requests
 * to '/auth/' are spared, so sessions do not break on top of it.
 */
function blow({ person }: Somebody, chance: () => number) {
  const weather = (): Fate => {
    const dice = chance()
    return dice < 0.1 ? 'drop' : dice < 0.2 ? 'loseAnswer' : dice < 0.4 ? Math.round(chance() * 150) : 'pass'
  }
  person.network.decide((url) => (url.includes('/auth/') ? 'pass' : weather()))
}

/**
 * Both the rule and the line are put right before the app is told 'online'; told earlier, it could
 * try again into the same storm.
 */
function calm({ person }: Somebody) {
  person.network.decide(() => 'pass')
  person.network.setOnline(true)
  person.appState.tell('online')
}

/**
 * How the texts of two writers interleave is left to chance, so each writer's texts are compared
 * apart. Within one writer the order must hold.
 */
async function wholeHistory(one: Somebody, id: string) {
  const texts = (await one.loadAllConversationMessages(id)).map(({ plaintext }) => plaintext)
  return { a: texts.filter((text) => text.startsWith('a')), b: texts.filter((text) => text.startsWith('b')) }
}

test('through storms and sudden ends every text arrives once, in order', { timeout: 120_000 }, async () => {
  const chance = seeded()
  let [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())

  // The closed one is of no more use, so the caller has to put the returned one in its place. It
  // gets its bad weather anew.
  const restart = async (one: Somebody) => {
    one.close()
    const again = await world.arriveAs(await one.person.restart())
    blow(again, chance)
    return again
  }
  blow(anna, chance)
  blow(boris, chance)
  for (let n = 0; n < 60; n += 1) {
    // In safe hands once the promise ends: from then on nothing may lose the text.
    await Promise.all([anna.sendText(id, `a ${n}`), boris.sendText(id, `b ${n}`)])
    // Both sendings have ended by now, so a restart here never cuts into a sendText call, only
    // into the delivery that follows it.
    if (chance() < 0.05) anna = await restart(anna)
    if (chance() < 0.05) boris = await restart(boris)
    if (chance() < 0.05) anna.person.network.setOnline(chance() < 0.5)
    if (chance() < 0.2) await pause(chance() * 100)
  }

  ;[anna, boris].forEach(calm)
  // Equality with the full lists catches lost, doubled and swapped texts at once.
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
  // No call waits for the one before, so the order of the calls alone has to decide the order of
  // the texts.
  await Promise.all(texts.map((text) => anna.sendText(id, text)))
  expect(anna.texts(id)).toEqual(texts)
  // Checked on each change of the store, as a text that jumps for a moment and returns would
  // escape a check at the end. With 0, 2, 1 on screen, '1' is noted. The first entry is compared
  // with undefined, which is false and notes nothing.
  const misplaced = new Set<string>()
  anna.store.subscribe(() => {
    const numbers = anna.texts(id).map((text) => Number(text.slice(2)))
    for (const [at, number] of numbers.entries()) if (number < numbers[at - 1]) misplaced.add(`${number}`)
  })
  anna.person.network.setOnline(true)
  anna.person.appState.tell('online')
  const deadline = Date.now() + 60_000
  // Waits at most 60 seconds, half the time of the test. Running out of time throws nothing here;
  // the comparison below then shows which texts are missing.
  while (boris.getConversation(id)?.lastMessage !== texts.at(-1) && Date.now() < deadline) await pause(100)
  expect((await wholeHistory(boris, id)).a).toEqual(texts)
  expect((await wholeHistory(anna, id)).a).toEqual(texts)
  expect([...misplaced]).toEqual([])
})

test('after a storm of changes every computer shows what the service has', { timeout: 120_000 }, async () => {
  const chance = seeded()
  // Gives undefined for an empty list, which is why own and any reach for the id with a question
  // mark.
  const pick = <T>(list: readonly T[]) => list[Math.floor(chance() * list.length)]
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  const laptop = await world.arriveAs(await anna.person.anotherComputer(world.folder()))
  const all = [anna, boris, laptop]
  for (const one of all) await soon(() => expect(one.getConversation(id)).toBeTruthy())
  for (const one of all) blow(one, chance)

  const window = (one: Somebody) => one.store.getState().messages[id] ?? []
  const own = (one: Somebody) => pick(window(one).filter(({ senderId }) => senderId === one.userId))?.id
  const any = () => pick(window(anna))?.id ?? ''
  // Sending fills six of the fourteen places, so that the chat keeps growing faster than deletions
  // empty it. An empty id stands in where no fitting message is loaded; such a deed may be
  // refused.
  const deeds: ((one: Somebody, n: number) => unknown)[] = [
    ...Array.from({ length: 6 }, () => (one: Somebody, n: number) => one.sendText(id, `${n}`)),
    (one, n) => one.editText(id, own(one) ?? '', `changed ${n}`),
    (one) => one.deleteMessages(id, [own(one) ?? '']),
    (one) => one.toggleReaction(id, any(), pick(['👍', '❤️'])),
    (one) => one.open(id),
    (one) => one.showConversationMessage(id, any()),
    (one) => one.loadEarlierConversationMessages(id),
    (one) => one.person.network.setOnline(chance() < 0.7),
    () => pause(chance() * 300),
  ]
  const done: Promise<unknown>[] = []
  for (let n = 0; n < 300; n += 1) {
    const deed = Promise.resolve(pick(deeds)(pick(all), n)).catch(() => {}) // refused, or the line broke
    done.push(deed)
    // Half of the deeds are given up to 300 ms to finish, the others overlap with what follows.
    // Without the limit a deed stuck on a dead line would hold up the loop.
    if (chance() < 0.5) await Promise.race([deed, pause(300)])
  }
  // The lines are mended before the deeds are awaited, since some of them may be waiting for
  // exactly that.
  all.forEach(calm)
  await Promise.all(done)

  // The signs are sorted because computers may have learned of the same reactions in a different
  // order.
  const shown = (one: Somebody) =>
    window(one).map(({ id: messageId, plaintext, reactions = [] }) => {
      const signs = reactions.flatMap(({ emoji, userIds }) => userIds.map((userId) => `${emoji}${userId}`))
      return [messageId, plaintext, ...signs.toSorted()]
    })
  // Jumps to single messages may have left a window in the middle of the chat, so each returns to
  // the latest before reading upwards.
  for (const one of all) {
    await one.showLatestConversationMessages(id)
    await one.open(id)
  }
  await soon(async () => {
    const rows = await world.query(
      'select id from public.messages where conversation_id = $1 order by created_at',
      [id],
    )
    for (const one of all) {
      while (one.store.getState().history[id].hasEarlier) {
        await one.loadEarlierConversationMessages(id)
        await pause(5) // a window that is just read anew has nothing yet that could lead further up
      }
      // The ids are measured against the rows of the service, the texts and reactions against
      // Boris's screen, as the query fetches ids only.
      expect(window(one).map((message) => message.id)).toEqual(rows.map((row) => row.id))
      expect(shown(one)).toEqual(shown(boris))
      expect(window(one).some(({ status }) => status === 'sending' || status === 'failed')).toBe(false)
    }
  })
})
