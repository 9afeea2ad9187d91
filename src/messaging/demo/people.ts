// What the interface shows in a build that names no service.
import type { Conversation, GroupRole, Message, Profile } from '../types.ts'

const MINUTE = 60_000

/**
 * The id is also written out as 'me' in the messages below; the two must stay equal for those to
 * count as one's own.
 */
export const demoMe: Profile = { id: 'me', handle: 'space_01', displayName: 'Space', isOnline: true }
const alex: Profile = { id: 'alex', handle: 'alex_02', displayName: 'Алекс', isOnline: true }
const maria: Profile = { id: 'maria', handle: 'maria_art', displayName: 'Мария', isOnline: false }

/**
 * Makes a copy, so the plain profile used in direct chats gets no role.
 */
const as = (person: Profile, groupRole: GroupRole) => ({ ...person, groupRole })

export function createDemoChats(now: number) {
  // Times are relative to the start, so the demo looks equally fresh on any day: ago(12) is
  // 720,000 ms before now.
  const ago = (minutes: number) => new Date(now - minutes * MINUTE).toISOString()
  // The rights of an owner, for the groups only.
  const owned = { canManageRetention: true, canManageMembers: true, ownerId: demoMe.id }

  // Listed from the newest to the oldest. Counts and previews are written by hand: 'team' counts 8
  // people and lists 3, and 'maria' and 'family' show a preview although their windows are empty.
  const conversations: Conversation[] = [
    {
      id: 'team',
      type: 'group',
      title: 'Команда проекта',
      avatar: 'КП',
      memberCount: 8,
      unreadCount: 3,
      updatedAt: ago(0),
      lastMessage: 'Мария: Макет уже готов',
      members: [as(demoMe, 'owner'), as(alex, 'admin'), as(maria, 'member')],
      ...owned,
    },
    {
      id: 'alex',
      type: 'direct',
      title: 'Алекс',
      avatar: 'А',
      memberCount: 2,
      unreadCount: 0,
      updatedAt: ago(12),
      lastMessage: 'Отлично, созвонимся вечером',
      members: [demoMe, alex],
    },
    {
      id: 'maria',
      type: 'direct',
      title: 'Мария',
      avatar: 'М',
      memberCount: 2,
      unreadCount: 0,
      updatedAt: ago(60),
      lastMessage: '📷 Фото',
      lastMessageKind: 'image',
      members: [demoMe, maria],
    },
    {
      id: 'family',
      type: 'group',
      title: 'Семья',
      avatar: 'С',
      memberCount: 5,
      unreadCount: 0,
      updatedAt: ago(24 * 60),
      lastMessage: '🎤 Голосовое сообщение',
      lastMessageKind: 'audio',
      members: [as(demoMe, 'owner'), as(alex, 'member'), as(maria, 'member')],
      ...owned,
    },
  ]

  // The pair names the chat and the message; minutes says how long ago it was written.
  const text = (
    [conversationId, id]: [string, string],
    senderId: string,
    plaintext: string,
    minutes: number,
    status: Message['status'] = 'read',
  ): Message => ({ id, conversationId, senderId, plaintext, kind: 'text', createdAt: ago(minutes), status })

  // The keys must be the ids of the chats above, and an empty chat has its list too. Each list
  // runs from oldest to newest, because new messages are appended and the last one is taken for
  // the preview.
  const messages: Record<string, Message[]> = {
    team: [
      text(['team', 't1'], 'alex', 'Привет! Как продвигается приложение?', 38),
      text(['team', 't2'], 'me', 'Каркас готов. Все сообщения шифруются на устройстве 🔐', 35),
      text(['team', 't3'], 'maria', 'Макет уже готов', 2, 'delivered'),
    ],
    alex: [
      text(['alex', 'a1'], 'alex', 'Номер телефона не нужен — найди меня по @alex_02', 20),
      text(['alex', 'a2'], 'me', 'Отлично, созвонимся вечером', 12),
    ],
    maria: [],
    family: [],
  }
  // Spread straight into the store by openDemo, so both names must be those of its fields.
  return { conversations, messages }
}
