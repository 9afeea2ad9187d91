import { expect, test } from 'vitest'

import { createWorld, soon, soonEqual } from './world.ts'

const world = createWorld()

test('a text that failed goes at once when its writer says so, and arrives once', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  const statuses = () => anna.store.getState().messages[id].map(({ status }) => status)

  anna.person.network.decide((url, init) =>
    url.includes('/messages') && init?.method === 'POST' ? 'drop' : 'pass',
  )
  await anna.sendText(id, 'привет')
  await soonEqual(statuses, ['failed'])
  anna.person.network.decide(() => 'pass')

  const [{ id: messageId }] = anna.store.getState().messages[id]
  const start = Date.now()
  await anna.retryMessage(id, messageId)
  await soon(() => expect(statuses()[0]).toMatch(/sent|delivered/))
  expect(Date.now() - start).toBeLessThan(3000) // by itself the outbox waits longer
  await soonEqual(() => boris.texts(id), ['привет'])
})
