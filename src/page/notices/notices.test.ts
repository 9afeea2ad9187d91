/*
 * Runs createNotices against a pretend notification centre: an array that a notice joins when it
 * is constructed and leaves when it closes. The tests send messages and calls, set the window's
 * focus by hand and read the array for what a person would still see. The array, the focus flag
 * and the list of opened chats are shared by the whole module, so they are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createNotices, type NoticeOptions } from './notices.ts'

class SystemNotice extends EventTarget {
  title: string
  options: NoticeOptions
  constructor(title: string, options: NoticeOptions) {
    super()
    this.title = title
    this.options = options
    centre.push(this)
  }
  close() {
    centre = centre.filter((notice) => notice !== this)
    // Fires synchronously, so the 'close' listener in createNotices runs while the map there still
    // holds this notice.
    this.dispatchEvent(new Event('close'))
  }
}

let centre: SystemNotice[]
let focused: boolean
let opened: string[]
const shown = () => centre.map(({ title, options }) => `${title}: ${options.body}`)
const make = () =>
  createNotices({
    allowed: async () => true,
    show: (title, options) => new SystemNotice(title, options),
    isFocused: () => focused,
    // A click gives the window focus, which also silences the messages that follow it in the same
    // test.
    focusWindow: () => (focused = true),
    openChat: (id) => opened.push(id),
  })

beforeEach(() => {
  centre = []
  opened = []
  focused = false
})

const message = (conversationId: string, preview: string, soundMuted = false) => ({
  conversationId,
  senderName: ' Анна ',
  preview,
  soundMuted,
})

test('one notice for each chat; a click opens the chat and takes the notice away', async () => {
  const notices = make()
  await notices.messageArrived(message('a', 'Привет'))
  // The blank preview is trimmed to nothing and gets the stock text. The same chat id replaces the
  // first notice, so three messages leave two.
  await notices.messageArrived(message('a', ' '))
  await notices.messageArrived(message('b', 'Ты где?'))
  expect(shown()).toEqual(['Анна: Новое сообщение', 'Анна: Ты где?'])

  centre[0].dispatchEvent(new Event('click'))
  expect(opened).toEqual(['a'])
  expect(shown()).toEqual(['Анна: Ты где?'])

  // The click above focused the window, and a focused window gets no message notices, even for a
  // chat that isn't open.
  await notices.messageArrived(message('c', 'В открытом окне'))
  expect(shown()).toEqual(['Анна: Ты где?'])
})

test('a muted chat tells of its messages without a sound', async () => {
  const notices = make()
  await notices.messageArrived(message('a', 'Привет'))
  await notices.messageArrived(message('b', 'Тихо', true))
  expect(centre.map(({ options }) => options.silent)).toEqual([false, true])
})

test('an open chat closes its notice, a late one too', async () => {
  // Has to come before setActiveConversation, which sets the timers for the late notices.
  vi.useFakeTimers()
  const notices = make()
  await notices.messageArrived(message('a', 'Раз'))
  notices.setActiveConversation('a')
  expect(shown()).toEqual([])

  await notices.messageArrived(message('a', 'Пришло с опозданием'))
  // Focus comes only after the message: with it earlier, no notice would have appeared. The timers
  // ask for focus when they fire, not when they are set.
  focused = true
  vi.advanceTimersByTime(1_200)
  expect(shown()).toEqual([])
  vi.useRealTimers()
})

test('a missed call takes the place of the chat notice, and opens nothing once it is out of date', async () => {
  const notices = make()
  let current = true
  // Reads the variable at each call, so the test can outdate a call whose notice is already
  // showing.
  const call = { callId: '1', conversationId: 'a', body: 'Пропущенный звонок', isCurrent: () => current }
  await notices.messageArrived(message('a', 'Возьми трубку'))
  await notices.callMissed(call)
  expect(shown()).toEqual(['Talvek: Пропущенный звонок'])

  current = false
  centre[0].dispatchEvent(new Event('click'))
  expect([opened, shown()]).toEqual([[], []])
  // The outdated click never reached focusWindow, so the window is still unfocused and isCurrent
  // alone holds this notice back.
  await notices.callMissed(call)
  expect(shown()).toEqual([])
})

test('ringing calls are taken away one by one, or all at once', async () => {
  const notices = make()
  for (const callId of ['1', '2', '3']) await notices.callArrived({ callId, title: callId, body: 'Звонит' })
  notices.dismissCall('2')
  expect(shown()).toEqual(['1: Звонит', '3: Звонит'])
  notices.dismissCall()
  expect(shown()).toEqual([])
})
