/*
 * Checks what a model gets to read of a room: who speaks, what stands in for missing text, what
 * replies carry, and how a long history is shortened.
 */
import { expect, test } from 'vitest'
import type { Message } from '../../messaging/index.ts'
import { buildAssistantContext } from './context.ts'

/**
 * Comes from the user by default; the last argument overrides any field.
 */
const say = (id: string, plaintext: string, more: object = {}): Message => ({
  id,
  conversationId: 'room',
  senderId: 'anna',
  plaintext,
  kind: 'text',
  createdAt: '',
  status: 'sent',
  ...more,
})
const people = { userId: 'anna', userName: 'Анна', members: [{ id: 'boris', displayName: 'Борис' }] }

test('people and agents are told apart, work in progress is left out, and replies name what they answer', () => {
  const agent = { id: 'a', name: 'Редактор', role: '', emoji: '' }
  const context = buildAssistantContext(
    [
      say('1', 'Привет'),
      say('2', 'Думаю…', { agent, agentActivity: 'thinking' }),
      say('3', 'Готово', { agent, replyToId: '1' }),
      say('4', '', {
        senderId: 'boris',
        kind: 'image',
        attachment: { id: 'x', kind: 'image', mimeType: 'image/png', caption: 'Кот' },
      }),
      say('5', 'А?', { senderId: 'gone', replyToId: 'nowhere' }),
    ],
    people,
  )
  // Five messages give four items, as the one still in progress is dropped. The picture without
  // text is read by its caption, and a sender who isn't a member gets the general name.
  expect(context).toMatchObject([
    { role: 'user', sender: 'Анна', text: 'Привет' },
    { role: 'assistant', sender: 'Редактор', replyTarget: { id: '1', text: 'Привет' } },
    { sender: 'Борис', text: 'Кот', attachment: { kind: 'image', caption: 'Кот' } },
    { sender: 'Participant', text: 'А?' },
  ])
  expect(context[3]).not.toHaveProperty('replyTarget')
})

// Both rows hold 300,000 letters, over the limit. Of 300 messages, 24 and 220 stay and 56 are
// summed up; of 100, the last part takes all 76 that remain, and the summary stands for none.
test.each([
  [300, 1000, [24, 56, 220]],
  [100, 3000, [24, 0, 76]],
])('%i messages of %i letters are compacted', (count, length, [first, between, last]) => {
  const context = buildAssistantContext(
    Array.from({ length: count }, (_, at) => say(String(at), 'x'.repeat(length))),
    people,
  )
  expect(context).toHaveLength(first + 1 + last)
  expect(context[first].text).toContain(`compacted; ${between} messages`)
  expect(context.at(-1)?.id).toBe(String(count - 1))
})
