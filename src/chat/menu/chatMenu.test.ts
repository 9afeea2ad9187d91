/*
 * Checks which entries the menu offers to whom, what they say, and how the menu object behaves
 * while the service answers, refuses or is slow. The entries are tested as plain data at a fixed
 * moment. The menu object runs with real layers and a faked messenger, whose calls and alerts are
 * collected in lists to compare.
 */
import { beforeAll, expect, test } from 'vitest'

import { i18n } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import { createLayers } from '../layers.ts'
import { createChatMenu } from './chatMenu.ts'
import { menuEntries } from './entries.ts'

// The sound texts come from the translations and are expected in English, while the other texts
// compared here are written in the code in Russian.
beforeAll(() => i18n.changeLanguage('en'))

const NOW = Date.parse('2026-03-05T12:00:00Z')
/**
 * Holds just the fields these tests need, hence the cast.
 */
const direct = { id: 'c', type: 'direct', memberCount: 2, members: [] } as unknown as Conversation
const group: Conversation = { ...direct, type: 'group', ownerId: 'vera', memberCount: 5 }

test.each<[string, Conversation, string[]]>([
  ['a direct chat', direct, ['clear-history', 'delete-conversation: Удалить чат']],
  [
    'a group of others',
    { ...group, canManageMembers: false },
    ['participants: 5 участников', 'leave-group: Покинуть группу'],
  ],
  [
    'a group that one helps to look after',
    { ...group, canManageMembers: true },
    ['participants: Пригласить или удалить участника', 'clear-history', 'leave-group: Покинуть группу'],
  ],
  [
    'a group whose rights are not known yet',
    group,
    ['participants: 5 участников', 'clear-history', 'leave-group: Покинуть группу'],
  ],
  [
    "one's own group",
    { ...group, ownerId: 'me', canManageMembers: true },
    [
      'participants: Пригласить или удалить участника',
      'clear-history',
      'delete-conversation: Удалить группу',
    ],
  ],
])('the menu of %s', (_, chat, expected) => {
  // Says which field is compared along with the id; entries not named here are compared by id
  // alone.
  const told = { participants: 'detail', 'leave-group': 'title', 'delete-conversation': 'title' } as const
  const entries = menuEntries(chat, 'me', NOW).map((entry) => {
    const what = told[entry.id as keyof typeof told]
    return what ? `${entry.id}: ${entry[what]}` : entry.id
  })
  // Every chat begins with these two, so the table lists only what follows them.
  expect(entries).toEqual(['retention', 'notification-sound', ...expected])
})

// A muting that ended one second before `NOW` reads as on; one that ends an hour after it reads as
// muted.
test.each<[Partial<Conversation>, string, string]>([
  [{}, 'Выключено', 'On'],
  [{ retentionMinutes: 30, notificationSoundMutedIndefinitely: true }, 'Сейчас: 30 мин.', 'Off'],
  [{ notificationSoundMutedUntil: '2026-03-05T11:59:59Z' }, 'Выключено', 'On'],
  [{ notificationSoundMutedUntil: '2026-03-05T13:00:00Z' }, 'Выключено', 'Muted until'],
])('%o reads "%s" and "%s"', (fields, retention, sound) => {
  const [first, second] = menuEntries({ ...direct, ...fields }, 'me', NOW)
  // The sound text is matched in part, because the time in it depends on the time zone of the
  // machine.
  expect([first.detail, second.detail]).toEqual([retention, expect.stringContaining(sound)])
})

/**
 * `answer` stands for the service: it decides whether and when each call succeeds.
 */
function setUp(chat: Conversation, answer: () => Promise<void> = async () => {}) {
  const calls: unknown[][] = []
  const alerts: string[] = []
  const ask = (name: string) => {
    return (...args: unknown[]) => {
      // The first argument, the conversation id, is left out of the record.
      calls.push([name, ...args.slice(1)])
      return answer()
    }
  }
  const layers = createLayers()
  const menu = createChatMenu({
    conversationId: chat.id,
    userId: 'me',
    conversation: () => chat,
    messenger: {
      setRetention: ask('setRetention'),
      setNotificationSound: ask('setNotificationSound'),
      clearHistory: ask('clearHistory'),
      leaveGroup: ask('leaveGroup'),
      deleteConversation: ask('deleteConversation'),
    },
    layers,
    // Goes into the same list as the service calls, so that their order can be compared.
    historyCleared: () => void calls.push(['cleared']),
    showAlert: (title) => void alerts.push(title),
    now: () => NOW,
  })
  return { menu, layers, calls, alerts, open: () => menu.store.getState().open }
}

test('the sound goes off for an hour, for ever, and on again', async () => {
  const { menu, calls } = setUp(direct)
  // One after another, since a call made while another is running would be dropped.
  for (const forMs of [3_600_000, Infinity, 0]) await menu.mute(forMs)
  expect(calls.map(([, sound]) => sound)).toEqual([
    { mutedIndefinitely: false, mutedUntil: '2026-03-05T13:00:00.000Z' },
    { mutedIndefinitely: true, mutedUntil: null },
    { mutedIndefinitely: false, mutedUntil: null },
  ])
})

test('a sheet stays while it waits for its answer, and after a refusal', async () => {
  // The promise stays open until the test rejects it, which holds the menu in its busy state.
  const { promise, reject } = Promise.withResolvers<void>()
  const { menu, layers, alerts, calls, open } = setUp(direct, () => promise)
  menu.open()
  menu.go('retention')
  const saving = menu.saveRetention(5)
  // Dropped because the first save is still running: only the 5 appears in `calls`.
  void menu.saveRetention(15)
  // Has no effect yet: `close` refuses while the open sheet is the one being waited for.
  layers.back()
  expect([open(), calls]).toEqual(['retention', [['setRetention', 5]]])

  reject(new Error('Нет прав на это'))
  // Resolves in spite of the rejection, as `run` catches the error and turns it into an alert.
  await saving
  expect([open(), alerts]).toEqual(['retention', ['Настройка не сохранена']])
  layers.back()
  expect(open()).toBeNull()
})

test.each<[Conversation, string, string]>([
  [direct, 'deleteConversation', 'Не удалось удалить чат'],
  [{ ...group, ownerId: 'me' }, 'deleteConversation', 'Не удалось удалить группу'],
  [group, 'leaveGroup', 'Не удалось выйти из группы'],
])('a failed removal says what it was about: %#', async (chat, call, title) => {
  // The group of the last case belongs to `vera`, not to `me`, so it is left rather than deleted.
  const { menu, calls, alerts } = setUp(chat, () => Promise.reject(new Error('no_line')))
  await menu.remove()
  expect([calls, alerts]).toEqual([[[call]], [title]])
})

test('the composer is emptied only after the history is gone', async () => {
  const refused = setUp(direct, () => Promise.reject(new Error('no_line')))
  await refused.menu.clearHistory()
  // No `cleared` among the calls: a refusal ends the work before the composer is touched.
  expect([refused.calls, refused.alerts]).toEqual([[['clearHistory']], ['История не удалена']])
  const { menu, calls } = setUp(direct)
  await menu.clearHistory()
  expect(calls).toEqual([['clearHistory'], ['cleared']])
})
