/*
 * Turns a short table of chats into full conversations for showing the list without a server. Each
 * row gives just what sets it apart, and the mapping fills in the rest with defaults. `manyChats`
 * then repeats the result up to a wanted length. The times are counted back from the moment the
 * module loads.
 */
import type { Conversation, MessageKind } from '../../messaging/index.ts'

export const me = 'me'

/**
 * Local time, given back in UTC. `setDate` copes with zero and negative days, so `at(3, '10:00')`
 * on the 2nd lands in the month before. Seconds stay those of the current moment.
 */
const at = (days: number, time: string) => {
  const [hours, minutes] = time.split(':').map(Number)
  const moment = new Date()
  moment.setDate(moment.getDate() - days)
  moment.setHours(hours, minutes)
  return moment.toISOString()
}

type Row = [
  title: string,
  lastMessage: string,
  updatedAt: string,
  more?: Partial<Conversation> & { online?: boolean; kind?: MessageKind },
]

const rows: Row[] = [
  ['Лена Соколова', 'Ты где?', at(0, '12:51'), { unreadCount: 2, online: true }],
  ['Марина Ветрова', '😊', at(0, '12:48'), { online: true }],
  ['Поход на Ладогу', 'Палатку беру я, горелку тоже', at(0, '12:40'), { type: 'group', unreadCount: 5 }],
  ['Мама', '', at(0, '12:15'), { kind: 'audio' }],
  [
    'Дом на Речной, 14',
    'Горячую воду обещают к вечеру',
    at(0, '11:58'),
    { type: 'group', unreadCount: 128, isMuted: true },
  ],
  ['Артём Гусев', '', at(0, '11:20'), { kind: 'video' }],
  ['Редакция', 'Фото', at(0, '10:37'), { type: 'group', kind: 'image' }],
  ['Павел Орлов', 'Договорились, в четверг в семь', at(0, '09:12'), { online: true }],
  [
    'Книжный клуб «Долгие зимние вечера»',
    'Следующая книга: «Зимний сад», читаем до конца месяца',
    at(1, '20:14'),
    { type: 'group', isMuted: true },
  ],
  ['Ирина Мельник', 'Спасибо, всё получила', at(1, '18:02')],
  ['Никита Лавров', '', at(2, '10:00'), { kind: 'video' }],
  ['Школа, 3 «Б»', 'В пятницу сбор в 8:40', at(3, '10:00'), { type: 'group' }],
]

/**
 * `online` and `kind` are taken out first, as they end up under other names. The rest is spread
 * last, so that a row's `type` or `unreadCount` wins over the defaults.
 */
export const sampleChats: Conversation[] = rows.map(
  ([title, lastMessage, updatedAt, { online, kind, ...more } = {}], index) => ({
    id: `chat-${index}`,
    type: 'direct',
    title,
    avatar: title.slice(0, 2).toUpperCase(),
    memberCount: 2,
    unreadCount: 0,
    updatedAt,
    lastMessage,
    ...(kind && { lastMessageKind: kind }),
    members: [{ id: `person-${index}`, handle: '', displayName: title, isOnline: !!online }],
    ...more,
  }),
)

/** As many as a busy person has after years. */
export const manyChats = (count: number): Conversation[] =>
  Array.from({ length: count }, (_, index) => {
    // Goes round the twelve samples: index 12 takes the first again, as `many-12` with 13 after
    // its title. Copies share the `members` of their sample.
    const sample = sampleChats[index % sampleChats.length]
    return { ...sample, id: `many-${index}`, title: `${sample.title} ${index + 1}` }
  })
