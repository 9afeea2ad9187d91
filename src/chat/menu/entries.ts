// What the menu of a chat offers, and to whom.
import {
  exitOutline,
  notificationsOutline,
  peopleOutline,
  removeCircleOutline,
  timerOutline,
  trashOutline,
  volumeMuteOutline,
} from 'ionicons/icons'

import { i18n } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import type { SheetAction } from '../../ui/sheets/index.ts'
import { removalOf, type MenuStep } from './chatMenu.ts'

/**
 * Says where an entry leads instead of what a press does, which keeps the list plain data;
 * `ChatMenu` adds the handlers.
 */
export type MenuEntry = Omit<SheetAction, 'onPress'> & { leadsTo: MenuStep | 'participants' }

/**
 * The order counts: `ChatMenu` puts the entries of an AI room behind the first one.
 */
export function menuEntries(chat: Conversation, userId: string, now: number): MenuEntry[] {
  const { type, memberCount, retentionMinutes, canManageMembers } = chat
  const isGroup = type === 'group'
  const mute = muteOf(chat, now)
  // Entries that do not apply are `false` and are filtered out at the end. While
  // `canManageMembers` is undefined, a group keeps the entry that clears the history, as only an
  // explicit `false` hides it, but shows the member count instead of the invitation to manage.
  const entries: (MenuEntry | false)[] = [
    {
      id: 'retention',
      leadsTo: 'retention',
      title: 'Автоудаление',
      detail: retentionMinutes ? `Сейчас: ${retentionMinutes} мин.` : 'Выключено',
      icon: timerOutline,
    },
    {
      id: 'notification-sound',
      leadsTo: 'sound',
      title: i18n.t('chat.notificationSound'),
      detail: mute.text,
      icon: mute.isOn ? volumeMuteOutline : notificationsOutline,
    },
    isGroup && {
      id: 'participants',
      leadsTo: 'participants',
      title: 'Участники группы',
      detail: canManageMembers ? 'Пригласить или удалить участника' : `${memberCount} участников`,
      icon: peopleOutline,
    },
    !(isGroup && canManageMembers === false) && {
      id: 'clear-history',
      leadsTo: 'clear',
      title: 'Удалить историю',
      detail: 'Удалит все сообщения и вложения, но оставит чат',
      icon: removeCircleOutline,
      tone: 'danger',
    },
    { ...removals[removalOf(chat, userId)], leadsTo: 'remove', tone: 'danger' },
  ]
  return entries.filter((entry) => entry !== false)
}

/**
 * Keyed by the results of `removalOf`, so that the entry, the question and the request agree on
 * what removal means.
 */
const removals = {
  leave: {
    id: 'leave-group',
    title: 'Покинуть группу',
    detail: 'Удалит группу только из вашего списка',
    icon: exitOutline,
  },
  deleteGroup: {
    id: 'delete-conversation',
    title: 'Удалить группу',
    detail: 'Удалит переписку и вложения для всех',
    icon: trashOutline,
  },
  deleteChat: {
    id: 'delete-conversation',
    title: 'Удалить чат',
    detail: 'Удалит переписку и вложения для обоих',
    icon: trashOutline,
  },
}

/** A chat that was silent until a moment ago sounds again, whatever is stored. */
export function muteOf(
  { notificationSoundMutedIndefinitely: isForever, notificationSoundMutedUntil: until }: Conversation,
  now: number,
) {
  // Read at each call, so the text is in the language set at that time.
  const { t, language } = i18n
  if (isForever) return { isOn: true, isForever, text: t('chat.notificationSoundOff') }
  // With `now` at 12:00, an end at 13:00 is muted, and one at 12:00 sharp is not. A missing end
  // counts as sound on, as does one that cannot be parsed, since no comparison with NaN holds.
  const isOn = !!until && Date.parse(until) > now
  if (!isOn) return { isOn, isForever: false, text: t('chat.notificationSoundOn') }
  const time = new Date(until).toLocaleString(language, {
    day: '2-digit',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  })
  return { isOn, isForever: false, text: t('chat.notificationSoundMutedUntil', { time }) }
}
