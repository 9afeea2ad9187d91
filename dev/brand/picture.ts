// Takes the README's picture of the real interface with made-up people:
//   node dev/brand/picture.ts
import { fileURLToPath } from 'node:url'

import { sampleChats } from '../../src/main/workshop/sampleChats.ts'
import type { Message } from '../../src/messaging/index.ts'
import { startPlayground } from '../playground/index.ts'
import { ME } from '../playground/people.ts'

const OPEN = 'chat0' // the chat that the playground opens
const friend = 'person-1'

/**
 * Local time on the day the picture is taken. With daysAgo 1 on the first of a month, setDate(0)
 * rolls back to the last day of the month before.
 */
const today = (time: string, daysAgo = 0) => {
  const [hours, minutes] = time.split(':').map(Number)
  const moment = new Date()
  moment.setDate(moment.getDate() - daysAgo)
  moment.setHours(hours, minutes, 0, 0)
  return moment.toISOString()
}

const lines: [senderId: string, createdAt: string, plaintext: string, more?: Partial<Message>][] = [
  [friend, today('18:42', 1), 'Закат сегодня невероятный, вся семья вышла на берег и стоит молча'],
  [
    friend,
    today('18:43', 1),
    'Ветра нет совсем, вода как стекло',
    { reactions: [{ emoji: '❤️', userIds: [ME] }] },
  ],
  [ME, today('18:51', 1), 'Ради такого заката стоило ехать шесть часов'],
  [ME, today('18:51', 1), 'Чай взяли?'],
  [
    friend,
    today('09:14'),
    'Два термоса и пирог с брусникой. Сегодня пойдём вдоль берега до маяка, там километров восемь, не больше',
    { replyToId: 'line-3' },
  ],
  [ME, today('09:20'), 'Держи карту троп, на ней отмечены маяк и обе стоянки: tropy.example/mayak'],
  [friend, today('12:47'), 'Вот это подарок! Выходим через час, захвати тёплый свитер'],
  [friend, today('12:48'), '😊'],
]
/**
 * Ids follow the position, so the reply to `line-3` quotes the fourth line, 'Чай взяли?'. A line
 * inserted above it would shift that target. The spread comes last, so a line's own extras win
 * over the defaults.
 */
const messages = lines.map(([senderId, createdAt, plaintext, more], index): Message => ({
  id: `line-${index}`,
  conversationId: OPEN,
  senderId,
  plaintext,
  kind: 'text',
  createdAt,
  status: 'read',
  ...more,
}))
/**
 * The second sample chat takes the id of the chat that is open, so the messages stored under OPEN
 * belong to it.
 */
const conversations = sampleChats.map((chat, index) => (index === 1 ? { ...chat, id: OPEN } : chat))

const playground = await startPlayground()
const page = await playground.open({ theme: 'light', language: 'ru' })
// The function runs in the page and sees nothing of this module, so everything it uses is passed
// in as data.
await page.evaluate(
  ({ conversations, messages, open }) => {
    const { store } = globalThis as unknown as { store: { setState(state: object): void } }
    store.setState({ conversations, messages: { [open]: messages } })
  },
  { conversations, messages, open: OPEN },
)
// This is the text of the newest message, so once it shows, the new messages have been drawn. The
// same text may appear more than once, hence last().
await page.getByText('😊').last().waitFor()
await page.mouse.move(700, 20)
await page.waitForTimeout(500) // transitions end
// The format follows from the file's extension, here JPEG.
await page.screenshot({
  path: fileURLToPath(new URL('../../assets/images/talvek-chat.jpg', import.meta.url)),
})
await playground.close()
