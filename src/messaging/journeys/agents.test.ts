/*
 * Plays two members of one group whose pages both act for the same AI agent. The steps share one
 * chat and build on each other: a status text that is changed in place, a result and a picture
 * that both pages submit under a common key, then a deletion that has to outlast a second
 * submission. What the other side sees is awaited, since messages reach it with a delay.
 */
import { expect, test } from 'vitest'
import type { MessageAgent } from '../types.ts'
import { createWorld, soon, soonEqual } from './world.ts'

const world = createWorld()
const agent: MessageAgent = { id: 'ruvo-brain', name: 'Brain', role: 'Помощник', emoji: '🧠' }

test('agents write in somebody’s name, and each result stands in the chat once', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.createGroup('Команда', [boris.userId])
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await anna.open(id)
  await boris.open(id)

  const working = await anna.sendAgentText(id, 'Думаю…', agent, { activity: 'thinking' })
  await soonEqual(() => boris.texts(id), ['Думаю…'])
  await anna.updateAgentActivity(id, working!, 'Почти готово')
  await soonEqual(() => boris.texts(id), ['Почти готово'])
  expect(boris.getConversation(id)?.lastMessage).toBe('Brain: Почти готово')

  // two pages have the same answer
  const posted = await Promise.all(
    [anna, boris].map((one) => one.postAgentResult(id, 'Ответ', agent, 'task-1')),
  )
  // The page that comes second gets a falsy answer, so one of the two results is left after the
  // filter.
  expect(posted.filter(Boolean)).toHaveLength(1)
  await soonEqual(() => boris.texts(id), ['Почти готово', 'Ответ'])

  const picture = () => ({
    id: 'made',
    kind: 'image' as const,
    mimeType: 'image/png',
    localUri: URL.createObjectURL(new Blob(['picture'], { type: 'image/png' })),
    size: 7,
    width: 4,
    height: 3,
    caption: 'Кот',
  })
  await Promise.all(
    [anna, boris].map((one) => one.sendAgentAttachment(id, picture(), agent, { operationId: 'operation-1' })),
  )
  await soonEqual(() => anna.texts(id), ['Почти готово', 'Ответ', 'Кот'])
  await soonEqual(() => boris.texts(id), ['Почти готово', 'Ответ', 'Кот'])

  // what was deleted doesn't come back, whoever still has it
  const answer = boris.store.getState().messages[id].find(({ plaintext }) => plaintext === 'Ответ')!
  // Either page may have been first, so the deletion is left to the one in whose name the answer
  // was stored.
  const owner = [anna, boris].find(({ userId }) => userId === answer.senderId) ?? boris
  await owner.deleteMessages(id, [answer.id])
  await soonEqual(
    () => [anna, boris].map((one) => one.texts(id)),
    [
      ['Почти готово', 'Кот'],
      ['Почти готово', 'Кот'],
    ],
  )
  for (const one of [anna, boris]) await one.postAgentResult(id, 'Ответ', agent, 'task-1')
  await Promise.all([anna, boris].map((one) => one.refresh()))
  expect([anna, boris].map((one) => one.texts(id))).toEqual([
    ['Почти готово', 'Кот'],
    ['Почти готово', 'Кот'],
  ])
  // The empty column list still returns one row for each message: the status text and the picture
  // make 2, so the deleted answer wasn't stored anew.
  expect(await world.query('select from public.messages where conversation_id = $1', [id])).toHaveLength(2)
})
