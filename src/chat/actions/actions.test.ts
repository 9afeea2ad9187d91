/*
 * Drives the chat's search, selection, message menu, deletion and forwarding through their own
 * methods, without rendering anything, and reads the result from their stores. Parts built on the
 * same layers object affect one another through it: opening one can close another, and back()
 * closes what is open. Callbacks and messengers are replaced by small functions that gather ids,
 * titles and targets in arrays, so order and repetition can be compared too. Time stands still
 * unless a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { i18n } from '../../i18n/index.ts'
import type { Message } from '../../messaging/index.ts'
import { createSearch } from '../header/search.ts'
import { createLayers } from '../layers.ts'
import { createForwarding } from './forward/forwarding.ts'
import { createMessageActions } from './menu.ts'
import { createOperations } from './operations.ts'
import { createSelection } from './selection.ts'

// The menu waits with setTimeout and measures with Date.now, and both have to run on the same fake
// clock. setUp reads Date.now inside each test, after this hook, and so gets the faked one.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The text equals the id unless overridden, so lists of hits can be read as words. The sender 'me'
 * counts as the user's own. The cast hides fields left out, such as createdAt: a test that depends
 * on one must pass it in.
 */
const message = (id: string, more: Partial<Message> = {}) =>
  ({ id, kind: 'text', plaintext: id, senderId: 'me', status: 'sent', ...more }) as Message

function setUp() {
  const layers = createLayers()
  const shown: string[] = []
  return {
    layers,
    shown,
    search: createSearch({ layers, show: (id) => void shown.push(id) }),
    selection: createSelection({ layers }),
    actions: createMessageActions({ layers, now: Date.now }),
  }
}

test('one press opens the menu, two quick ones answer, presses on two messages are no pair', () => {
  const { actions } = setUp()
  const open = () => actions.store.getState().selection?.message.id
  expect(actions.tap(message('a'))).toBe(false)
  vi.advanceTimersByTime(200)
  expect(actions.tap(message('b'))).toBe(false)
  vi.advanceTimersByTime(200)
  // At 400 ms nothing is open: the press on b at 200 ms cancelled a's timer, due at 300, and b's
  // own is due at 500.
  expect(open()).toBeUndefined()
  vi.advanceTimersByTime(100)
  expect(open()).toBe('b')
  actions.clear()

  actions.tap(message('a'))
  // One millisecond before the timer would fire, so the second press still finds the first one
  // pending, cancels it and returns true.
  vi.advanceTimersByTime(299)
  expect(actions.tap(message('a'))).toBe(true)
  actions.tap(message('c', { status: 'sending' }))
  vi.advanceTimersByTime(1000)
  expect(open()).toBeUndefined()
})

test('an action works only from the menu it was chosen in', () => {
  const { actions } = setUp()
  actions.set(message('a'))
  const old = actions.store.getState().selection!
  // The same message again, but a new selection object with the next number. take compares by
  // identity, so the old one gives null and leaves the new menu open.
  actions.set(message('a'))
  expect(actions.take(old)).toBeNull()
  expect(actions.take(actions.store.getState().selection!)?.id).toBe('a')
  expect(actions.isOpen()).toBe(false)
})

test('search, selection and menu give way to each other, and "back" takes them away one by one', () => {
  const { layers, search, selection, actions } = setUp()
  const open = () => [search.store.getState().open, selection.store.getState().ids.size > 0, actions.isOpen()]
  search.open()
  selection.start(message('a'))
  actions.set(message('a'))
  // Starting a selection closed the search, while the menu opens over the selection and leaves it
  // standing.
  expect(open()).toEqual([false, true, true])
  expect([layers.back(), open()]).toEqual([true, [false, true, false]])
  search.open()
  expect(open()).toEqual([true, false, false])
  // Array elements are evaluated in order, so open() sees the state after both calls. The second
  // back() returns false because nothing was left to close.
  expect([layers.back(), layers.back(), open()]).toEqual([true, false, [false, false, false]])
})

test('a search walks from the newest hit to older ones and round, and stays on its hit as messages come', () => {
  const { search, shown } = setUp()
  const window = [message('Чай'), message('пирог'), message('ещё чай'), message('чайник')]
  search.messagesChanged(window)
  search.open()
  search.ask(' ЧАЙ ')
  for (const step of [search.older, search.older, search.older, search.newer]) step()
  // Asking shows the newest hit at once. Two steps older reach 'Чай', the third wraps round to
  // 'чайник', and one step newer wraps back to 'Чай'.
  expect(shown).toEqual(['чайник', 'ещё чай', 'Чай', 'чайник', 'Чай'])
  search.messagesChanged([...window, message('чайка')])
  const { hits, index } = search.store.getState()
  // The new message goes in front of the other hits, so the index has to move from 2 to 3 to stay
  // on 'Чай'.
  expect([hits.length, hits[index]]).toEqual([4, 'Чай'])
})

test('a search finds an album once, by the words of any of its photos', () => {
  const { search } = setUp()
  const items = ['one', 'two', 'three'].map((messageId) => ({ messageId, width: 1, height: 1 }))
  const photos = items.map(({ messageId }, index) =>
    message(messageId, {
      kind: 'image',
      plaintext: index ? 'Фото' : 'Озеро',
      attachment: {
        id: messageId,
        kind: 'image',
        mimeType: 'image/png',
        album: { id: 'album', index, items },
      },
    }),
  )
  // Only the first photo carries 'Озеро', yet both searches give the album as 'three', its last
  // photo. The separate message matches both words and, being newer, comes first.
  search.messagesChanged([...photos, message('четыре', { plaintext: 'Фото озера' })])
  search.open()
  for (const words of ['фото', 'озер']) {
    search.ask(words)
    expect(search.store.getState().hits).toEqual(['четыре', 'three'])
  }
})

test('only own messages can be deleted; what is gone is no longer chosen', async () => {
  const { selection } = setUp()
  const alerts: string[] = []
  const deleted: string[][] = []
  const operations = createOperations({
    conversationId: 'c',
    userId: 'me',
    messenger: {
      deleteMessages: async (_, ids) => void deleted.push([...ids]),
      toggleReaction: async () => {},
      retryMessage: async () => {},
    },
    writeClipboard: async () => {},
    messagesDeleted: selection.clear,
    showAlert: (title) => void alerts.push(title),
  })
  const [mine, theirs] = [message('a'), message('b', { senderId: 'boris' })]
  selection.start(mine)
  selection.toggle(theirs)
  // One foreign message refuses the whole request: toDelete stays empty, so deleteAsked returns
  // before it reaches the messenger.
  operations.askToDelete([mine, theirs])
  await operations.deleteAsked()
  expect([alerts, deleted]).toEqual([['Есть чужие сообщения'], []])

  // The list no longer holds b, so b drops out of the selection and a stays.
  selection.messagesChanged([mine])
  expect([...selection.store.getState().ids]).toEqual(['a'])
  operations.askToDelete([mine])
  await operations.deleteAsked()
  expect([deleted, selection.store.getState().ids.size]).toEqual([[['a']], 0])
})

test('forwarding is closed by nothing while it runs, and keeps what was refused', async () => {
  const { layers, selection } = setUp()
  const alerts: string[] = []
  const sent: unknown[][] = []
  // Held open by hand so the test can act while a forward is under way. It is reassigned later
  // because a settled promise can't be used for a second attempt.
  let way = Promise.withResolvers<void>()
  const forwarding = createForwarding({
    layers,
    messenger: {
      forwardMessages(target, messages) {
        sent.push([target, ...messages.map(({ id }) => id)])
        return way.promise
      },
    },
    playSendSound: () => {},
    forwarded: selection.clear,
    showAlert: (title) => void alerts.push(title),
  })
  const waiting = () => forwarding.store.getState().messages.length
  selection.start(message('a'))
  forwarding.ask([message('a'), message('b')])

  const refused = forwarding.forwardTo('boris')
  // Returns early because 'boris' is still the target, which is why only one entry is in sent.
  // back() likewise leaves the messages waiting.
  void forwarding.forwardTo('vera')
  layers.back()
  expect([waiting(), sent]).toEqual([2, [['boris', 'a', 'b']]])
  way.reject(new Error('no_line'))
  await refused
  expect([waiting(), alerts]).toEqual([2, ['Не удалось переслать']])

  way = Promise.withResolvers()
  way.resolve()
  await forwarding.forwardTo('vera')
  expect([waiting(), selection.store.getState().ids.size]).toEqual([0, 0])
})

test('a search finds calls by what their cards say, at their time among the messages', async () => {
  // The words of a call card depend on the language, so it must be set before the search is asked.
  await i18n.changeLanguage('ru')
  const at = (minute: number) => new Date(Date.UTC(2026, 9, 15, 12, minute)).toISOString()
  const kind = { mediaKind: 'audio', direction: 'incoming', outcome: 'missed' } as const
  const search = createSearch({
    layers: createLayers(),
    show: () => {},
    shownCalls: () => [{ id: 'x', createdAt: at(5), ...kind }],
  })
  search.messagesChanged([1, 9].map((minute) => message(`Звонок ${minute}`, { createdAt: at(minute) })))
  search.open()
  search.ask('звонок')
  // The call at minute 5 falls between the messages of minutes 9 and 1, and is listed under its
  // row id, not the bare 'x'.
  expect(search.store.getState().hits).toEqual(['Звонок 9', 'call-history:x', 'Звонок 1'])
})
