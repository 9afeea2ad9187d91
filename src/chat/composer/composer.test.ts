/*
 * Runs the draft and submit together against a messenger made up in setUp, then checks the search
 * for mentions by itself. Text sends stay open until a test settles them, so the composer can be
 * looked at while one is under way. Files are noted at once, and edits are refused, which shows
 * what comes back after a failure.
 */
import { expect, test, vi } from 'vitest'

import type { GroupMember, Message } from '../../messaging/index.ts'
import { createLayers } from '../layers.ts'
import { createDraft } from './draft.ts'
import { mentionedBy, mentionQueryAt } from './mentions.ts'
import { createSubmit } from './submit.ts'

const message = (id: string, plaintext = id) =>
  ({ id, plaintext, conversationId: 'c', kind: 'text', status: 'sent' }) as Message

function setUp() {
  const draft = createDraft({ layers: createLayers() })
  // Each text send hands its promise to the test, which decides when it ends and how.
  const sends: { text: string; replyTo: string | undefined; end: PromiseWithResolvers<undefined> }[] = []
  const sent: unknown[] = []
  const alerts: string[] = []
  const submit = createSubmit({
    conversationId: 'c',
    messenger: {
      sendText(_, text, replyTo) {
        sends.push({ text, replyTo, end: Promise.withResolvers() })
        return sends.at(-1)!.end.promise
      },
      sendAttachment: async (_, { fileName, caption }, replyTo) =>
        void sent.push([fileName, caption, replyTo]),
      sendImageAlbum: async (_, images, caption, replyTo) =>
        void sent.push([images.map(({ fileName }) => fileName), caption, replyTo]),
      editText: vi.fn(async () => Promise.reject(new Error('Сообщение уже удалено'))),
    },
    draft,
    aiRoom: { begin: () => undefined },
    playSendSound: () => {},
    isShown: () => true,
    showAlert: (title, text) => void alerts.push(`${title}: ${text}`),
  })
  const write = (text: string) => draft.type(text, text.length)
  // Ids in place of whole messages keep the expectations short: text, message answered, message
  // edited.
  const content = () => {
    const { text, replyTo, editing } = draft.store.getState()
    return [text, replyTo?.id, editing?.id]
  }
  return { draft, submit, sends, sent, alerts, write, content }
}

test('the composer is empty as soon as a text is on its way, and takes the next one at once', async () => {
  const { draft, submit, sends, write, content } = setUp()
  draft.reply(message('a'))
  write('  раз ')
  const first = submit()
  expect(content()).toEqual(['', undefined, undefined])
  write('два')
  void submit()
  void submit() // nothing is left to send
  // The spaces around the first text are gone. Its reply left with it, so the second text answers
  // nothing.
  expect(sends.map(({ text, replyTo }) => [text, replyTo])).toEqual([
    ['раз', 'a'],
    ['два', undefined],
  ])
  sends[0].end.resolve(undefined)
  await first
})

test('what could not be sent comes back, but never over newer words', async () => {
  const { draft, submit, sends, alerts, write, content } = setUp()
  draft.reply(message('a'))
  write('раз')
  const first = submit()
  sends[0].end.reject(new Error('Ключ ещё не доставлен'))
  await first
  // Nobody typed during the send, so the text returns together with the reply it had.
  expect(content()).toEqual(['раз', 'a', undefined])

  const second = submit()
  // Typing raises the draft's revision above the one noted when the text was taken, so the old
  // content stays away, its reply included.
  write('новое')
  sends[1].end.reject(new TypeError('Failed to fetch'))
  await second
  expect(content()).toEqual(['новое', undefined, undefined])
  // The message of an ordinary error is shown as it is, while a failed fetch turns into a hint
  // about the connection.
  expect(alerts).toEqual(['Не отправлено: Ключ ещё не доставлен', 'Не отправлено: Проверьте соединение'])
})

test('files leave with the words as their caption; an edit meanwhile takes neither', async () => {
  const { draft, submit, sent, write } = setUp()
  const photo = (fileName: string) => ({
    id: fileName,
    kind: 'image' as const,
    mimeType: 'image/png',
    fileName,
  })
  draft.reply(message('a'))
  draft.attach([photo('1.png'), photo('2.png')])
  write('у озера')
  // The edit parks the text, the reply and both photos, and starts with no files. Closing the
  // banner brings all three back, so the next submit sends them as one album.
  draft.edit(message('b', 'старое'))
  expect(draft.store.getState().files).toEqual([])
  draft.closeBanner()
  await submit()
  draft.attach([photo('3.png')])
  await submit()
  await submit() // nothing is left to send
  // An album is noted as a list of names, a single file as its bare name. Without words or a
  // reply, the caption and the reply are undefined.
  expect(sent).toEqual([
    [['1.png', '2.png'], 'у озера', 'a'],
    ['3.png', undefined, undefined],
  ])
})

test('an edit pushes the draft aside and gives it back, whichever way it ends', async () => {
  const { draft, submit, write, content } = setUp()
  draft.reply(message('a'))
  write('почти готово')
  draft.edit(message('b', 'старое'))
  // A second edit parks nothing: what it replaces is itself an edit, and parking that would lose
  // the draft that was put aside first.
  draft.edit(message('c', 'другое'))
  expect(content()).toEqual(['другое', undefined, 'c'])
  write('исправленное')
  const saving = submit()
  // The draft returns while the edit is still being saved, without waiting for the answer.
  expect(content()).toEqual(['почти готово', 'a', undefined])
  await saving // refused
  // The refused edit takes the composer again, and the draft is parked once more behind it.
  expect(content()).toEqual(['исправленное', undefined, 'c'])
  // The message being edited is gone, so its edit is dropped and the parked draft takes its place.
  draft.messagesDeleted(new Set(['c']))
  expect(content()).toEqual(['почти готово', 'a', undefined])
})

test.each([
  ['привет @AN', 10, 'an', 7],
  ['(@', 2, '', 1],
  ['anna@mail', 9, undefined, undefined],
  ['@anna и', 7, undefined, undefined],
  ['@anna и', 3, 'an', 0],
])('the name that "%s" asks for at %i', (text, caret, query, start) => {
  // No mention is null, which these two lookups turn into the undefined of the table.
  const found = mentionQueryAt(text, caret)
  expect([found?.query, found?.start]).toEqual([query, start])
})

test('people are found by the start of their login or any part of their name, never oneself', () => {
  const people = [
    { id: '1', handle: 'anna', displayName: 'Анна' },
    { id: '2', handle: 'boris', displayName: 'Яна Ан' },
    { id: '3', handle: 'ann_k', displayName: 'Катя' },
    { id: '4', handle: 'joann', displayName: 'Олег' },
  ] as GroupMember[]
  const agents = [{ id: 'agent', handle: 'ann_writes', displayName: 'Редактор' }]
  const named = (query: string) => mentionedBy(query, people, agents, '1').map(({ id }) => id)
  // The first person is the one who writes and is left out. "joann" has the letters, but not at
  // the start of the login.
  expect(named('ann')).toEqual(['3', 'agent'])
  expect(named('ан')).toEqual(['2'])
  // An empty query fits everybody: three other members and one agent.
  expect(named('')).toHaveLength(4)
})
