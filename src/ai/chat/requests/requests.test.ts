/*
 * Checks how agents are named and addressed, and which pictures a request takes along. Most cases
 * call the small functions directly with made-up messages and images. The last one runs the whole
 * way through createCarriedFiles, with a stubbed messenger and a FileReader put in place for the
 * test, and calls it repeatedly so that remembered pictures matter.
 */
import { expect, test, vi } from 'vitest'
import type { Message } from '../../../messaging/index.ts'
import type { RoomPlace } from '../place.ts'
import { createCarriedFiles } from './carried.ts'
import { AiRoomImageContext, imagesForRequest, type RoomImage, selectRoomImageMessages } from './images.ts'
import { agentMentionHandle, mentionedAgentTemplate, mentionsOtherMember } from './mentions.ts'

// Accents are split off and dropped, other runs of characters become one underscore, and a title
// without Latin letters or digits falls back to the id.
test.each([
  ['Crème Brûlée 2', 'creme_brulee_2'],
  ['  SEO -- Strategist!', 'seo_strategist'],
  ['Редактор', 'ruvo_core_026'],
])('%s is called @%s', (title, handle) =>
  expect(agentMentionHandle({ title, agentTemplateId: 'ruvo-core-026' })).toBe(handle),
)

test('a message for a person is none for the agents, and an agent is addressed by its name', () => {
  const members = [
    { id: 'anna', handle: 'anna' },
    { id: 'boris', handle: 'Boris' },
  ]
  const isForPeople = (text: string) => mentionsOtherMember(text, members, 'anna')
  // In turn: another member whatever the case, the user's own handle, an "@" inside a word, and a
  // longer handle that merely begins like a member's.
  expect(['@boris, глянь', 'привет @anna', 'mail@boris.ru', '@boris_2'].map(isForPeople)).toEqual([
    true,
    false,
    false,
    false,
  ])
  const listings = [{ title: 'SEO Strategist', agentTemplateId: 'seo' }]
  expect(mentionedAgentTemplate('Эй, @SEO_Strategist!', listings)).toBe('seo')
})

const photo = (id: string, createdAt: string) =>
  ({ id, createdAt, conversationId: 'room', kind: 'image', attachment: {} }) as unknown as Message

test('photos that were meant come first, then the newest, eight in all', () => {
  // Minutes run from 10 to 21, always two digits, so comparing the dates as text gives their true
  // order.
  const messages = Array.from({ length: 12 }, (_, at) => photo(`p${at}`, `2027-01-01T00:${10 + at}`))
  // One photo is listed twice and must still take only one of the eight places.
  const chosen = selectRoomImageMessages('room', [...messages, messages[3]], ['p3', 'p1']).map(({ id }) => id)
  expect(chosen).toEqual(['p3', 'p1', 'p11', 'p10', 'p9', 'p8', 'p7', 'p6'])
})

const image = (id: string, length = 4): RoomImage => ({
  id,
  conversationId: 'room',
  mimeType: 'image/png',
  data: 'A'.repeat(length),
})

test('a photo too many is left out, and smaller ones after it still go', () => {
  const images = [image('a', 10_000_000), image('b', 10_000_000), image('c')]
  // The meant picture goes first with 4 characters; "a" brings the sum to 10,000,004, and "b"
  // would pass the limit of 16,777,216.
  expect(imagesForRequest(images, ['c']).map(({ id }) => id)).toEqual(['c', 'a'])
})

test('whoever read photos before the chat was cleared can no longer put them back', () => {
  const context = new AiRoomImageContext('room', () => true)
  const token = context.capture()
  context.remember(token, [image('a')])
  context.clear()
  context.remember(token, [image('b')])
  expect(context.current()).toEqual([])
})

/** As browsers have it. */
class FileReaderHere extends EventTarget {
  result = ''
  async readAsDataURL(file: Blob) {
    this.result = `data:;base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`
    // The result has to be set before the event, because the listener reads it at once.
    this.dispatchEvent(new Event('load'))
  }
}

test('a photo that was deleted, or went with the history, no longer goes along with requests', async () => {
  vi.stubGlobal('FileReader', FileReaderHere)
  const carried = createCarriedFiles({
    place: { roomId: 'room', scope: { current: () => true } } as RoomPlace,
    messenger: {
      restoreConversationImages: async (_: string, ids: readonly string[]) => ({
        images: ids.map((id) => ({ id, attachment: { localUri: `data:,${id}`, mimeType: 'image/png' } })),
        release() {},
      }),
    } as never,
  })
  const ids = async (...history: Message[]) => {
    const { images } = await carried.readImages(
      { text: 'Что там?', files: [], replyTo: null },
      'new',
      history,
    )
    return images.map(({ id }) => id)
  }
  const [a, b] = [photo('a', '2027-01-01T00:01'), photo('b', '2027-01-01T00:02')]
  expect(await ids(a, b)).toEqual(['b', 'a'])
  // Both photos are remembered from the call before; "b" is missing from this history and must not
  // come back from memory.
  expect(await ids(a)).toEqual(['a'])
  expect(await ids()).toEqual([])
  vi.unstubAllGlobals()
})
