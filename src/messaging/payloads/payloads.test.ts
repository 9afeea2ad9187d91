/*
 * Checks the payload functions through their public index, mostly by writing or building a record
 * and reading it back with parsePayload. The cases fix which faults turn a whole record into plain
 * text and which cost only one part, such as an album, a model or a form. Further tests cover
 * album members that were removed, the preview line of an agent and when an image counts as a
 * sticker.
 */
import { describe, expect, test } from 'vitest'

import { isStickerAttachment } from '../kinds/index.ts'
import type { Attachment, Message } from '../types.ts'
import {
  parsePayload,
  removeAlbumMembers,
  serializeAttachmentPayload,
  serializeTextPayload,
  payloadPreview,
} from './index.ts'

/**
 * Pads the number to twelve digits, so uuid(7) ends in 000000000007 and passes the pattern that
 * parseAlbum demands.
 */
const uuid = (n: number) => `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`
/**
 * Valid only with two to ten different ids; the tests break it on purpose by giving fewer or
 * repeating one.
 */
const album = (...ids: number[]) => ({
  id: uuid(99),
  index: 0,
  items: ids.map((id) => ({ messageId: uuid(id), width: 10, height: 10 })),
})
/**
 * Going through JSON matters: a key set to undefined vanishes, just as it would be absent from a
 * received record.
 */
const read = (payload: object) => parsePayload(JSON.stringify(payload))
/**
 * The smallest record that parseAttachment accepts; each case adds or spoils one thing.
 */
const photo = { type: 'attachment', label: 'Фото', mimeType: 'image/png' }

test('what is written is read back', () => {
  const sticker = { version: 1, packId: 'cats', stickerId: 'cat-1', emoji: '🐈', animated: false } as const
  const attachment: Attachment = { id: 'x', kind: 'image', mimeType: 'image/webp', size: 7, sticker }
  // The blanks and the line break test the cleaning of names, since a forwarded text keeps its
  // origin in a line of its own.
  const origin = { senderId: 'a', senderName: ' Анна \n Мария ' }
  expect(parsePayload(serializeAttachmentPayload(attachment, origin))).toMatchObject({
    form: 'attachment',
    attachment: { label: 'Стикер 🐈', sticker, size: 7, forwardedFrom: { senderName: 'Анна Мария' } },
  })
  // toEqual would fail on a leftover senderId: a forwarded text carries the name alone.
  expect(parsePayload(serializeTextPayload('раз\nдва', origin))).toEqual({
    form: 'text',
    text: 'раз\nдва',
    forwardedFrom: { senderName: 'Анна Мария' },
  })
})

describe('a broken record of a peer is shown as text', () => {
  test.each([
    ['no label', { ...photo, label: undefined }],
    ['a label that is no text', { ...photo, label: { a: 1 } }],
    ['a size that is no number', { ...photo, size: '12' }],
    ['a negative width', { ...photo, width: -1 }],
    ['a file name with a path', { ...photo, fileName: '../secret' }],
    ['an agent without a name', { ...photo, agent: { id: '1', role: '', emoji: '' } }],
  ])('%s', (_, payload) => {
    // The reader gets the raw JSON as the text, so nothing of the record is lost.
    expect(read(payload)).toEqual({ form: 'text', text: JSON.stringify(payload) })
  })
})

test.each([
  ['one item', album(1)],
  ['a repeated item', album(1, 1)],
  ['an index outside', { ...album(1, 2), index: 2 }],
])('an album with %s is dropped, the photo stays', (_, broken) => {
  // Each case trips a different check: one item is below the minimum of two, the repeated id
  // shrinks the set to one, and index 2 is past the last of two items.
  expect(read({ ...photo, album: broken })).toMatchObject({ attachment: { label: 'Фото', album: undefined } })
  // The same photo with a sound album, to show that the fault and not the album itself caused the
  // drop.
  expect(read({ ...photo, album: album(1, 2) })).toMatchObject({ attachment: { album: album(1, 2) } })
})

test('what a peer adds to a record goes no further, and a file can not hide what it is', () => {
  const more = { more: 'smuggled' }
  const sealed = { encryptedPath: 'a', encryptedNonce: 'b', encryptedAad: 'c', mimeType: 'audio/mpeg' }
  const { items, ...rest } = album(1, 2)
  const payload = read({
    ...photo,
    ...more,
    fileName: 'photo\u202egnp.exe',
    fileChunks: { version: 1, chunkSize: 4_194_304, ...more },
    album: { ...rest, ...more, items: items.map((item) => ({ ...item, ...more })) },
    soundtrack: { ...sealed, ...more },
    forwardedFrom: { senderName: 'Анна', ...more },
    agent: { id: '1', name: 'a', role: '', emoji: '', ...more },
  })
  expect(payload).toMatchObject({ attachment: { album: album(1, 2), soundtrack: sealed } })
  expect(payload).toMatchObject({ attachment: { fileName: 'photognp.exe' } })
  // Searching the serialized result finds the extra key at any depth, which toMatchObject would
  // let pass.
  expect(JSON.stringify(payload)).not.toContain('smuggled')
})

test('an agent keeps its words when its form or model is broken', () => {
  const agent = {
    id: '1',
    name: 'Помощник',
    role: '',
    emoji: '🤖',
    model: { kind: 'llm', provider: ' ', id: 'x' },
  }
  // The string "no" is not a boolean, so this one field costs the whole form.
  const field = { key: 'a', label: 'A', value: '1', sensitive: 'no' }
  const form = {
    kind: 'utility_submission',
    provider: 'p',
    siteUrl: 'https://a.b',
    siteTitle: '',
    missingFields: [],
  }
  const payload = { type: 'ai_agent', text: 'готово', agent, browserAction: { ...form, fields: [field] } }
  const { model: _, ...plainAgent } = agent
  // toEqual treats undefined keys as absent, so the dropped browserAction and activity need no
  // mention here.
  expect(read(payload)).toEqual({ form: 'agent', text: 'готово', agent: plainAgent })
})

test('a forwarded text needs a name in its first line', () => {
  // Only blanks stand where the name belongs, so the first line counts as ordinary words and must
  // stay in the text.
  const text = 'Переслано от  \nтекст'
  expect(parsePayload(text)).toEqual({ form: 'text', text })
})

test('a caption makes a photo of a sticker', () => {
  const sticker = { version: 1, packId: 'a', stickerId: 'b', emoji: '', animated: true } as const
  // A caption of blanks counts as none, so this is still a sticker; the next checks change one
  // property each.
  const attachment: Attachment = { id: 'x', kind: 'image', mimeType: 'image/gif', sticker, caption: ' ' }
  expect(isStickerAttachment(attachment)).toBe(true)
  expect(isStickerAttachment({ ...attachment, caption: 'смотри' })).toBe(false)
  expect(isStickerAttachment({ ...attachment, mimeType: 'image/jpeg' })).toBe(false)
})

test('a removed photo is remembered by what remains of its album, and by nothing else', () => {
  const message = (id: number, attachment?: object) => ({ id: uuid(id), attachment }) as Message
  const [first, second, text] = [
    message(1, { album: album(1, 2) }),
    message(2, { album: album(1, 2) }),
    message(3),
  ]
  const left = removeAlbumMembers([first, second, text], new Set([uuid(2)]))
  expect(left).toEqual([{ ...first, unavailableAlbumIds: [uuid(2)] }, text])
  // Identity, not just equality: withoutMembers hands back the same object when it has nothing new
  // to remember.
  expect(left[1]).toBe(text)
})

test('the list of chats tells what an agent said without its marks', () => {
  const agent = { id: '1', name: 'SSH Agent', role: '', emoji: '' }
  const preview = (text: string) => payloadPreview({ form: 'agent', text, agent })
  expect(preview('```sh\n12 ГБ\n```')).toBe('SSH Agent: 12 ГБ')
  // The colon inside the sentence is no speaker's name; only a text that already starts with "SSH
  // Agent: " would go without the prefix.
  expect(preview('Больше всего: **письмо**')).toBe('SSH Agent: Больше всего: письмо')
})
