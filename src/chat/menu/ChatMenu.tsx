/*
 * Draws the menu sheet of a chat and the sheets its entries lead to, all rendered side by side,
 * with `open` in the menu store deciding which one is visible. The entries arrive as plain data
 * and get their press handlers here; a press moves `open` on to the next step. What is decided in
 * a sheet goes back to the menu object, which asks the service and closes the sheet. Participants,
 * room info and removal also change the route.
 */
import { useTranslation } from '../../i18n/index.ts'
import { useConversation } from '../../messaging/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { ConfirmSheet, SecureActionSheet } from '../../ui/sheets/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import { aiRoomEntries } from './aiRoomEntries.ts'
import { removalOf } from './chatMenu.ts'
import { menuEntries, muteOf } from './entries.ts'
import { RetentionSheet } from './RetentionSheet.tsx'
import { SoundSheet } from './SoundSheet.tsx'

/** The menu of the chat and all that it leads to. */
export function ChatMenu() {
  useTranslation() // the entries speak the language of the moment
  const router = useRouter()
  const { menu, aiRoom, conversationId, userId } = useChat()
  const agents = useSlice(aiRoom, ({ opened }) => opened?.room)
  const open = useSlice(menu, (state) => state.open)
  // Set anew by each `go`, so the texts and the mute state are worked out for the moment of the
  // last step and do not tick while a sheet is open.
  const at = useSlice(menu, (state) => state.at)
  const busy = useSlice(menu, (state) => state.busy)
  const chat = useConversation(conversationId)
  // Stands below the hooks because React needs the same hooks on each render, while the
  // conversation may be found on one render and missing on the next.
  if (!chat) return null

  const isGroup = chat.type === 'group'
  // `leadsTo` is taken out and becomes a handler. The first entry is split off so that those of an
  // AI room can be put right behind it.
  const [first, ...rest] = menuEntries(chat, userId, at).map(({ leadsTo, ...entry }) => ({
    ...entry,
    onPress() {
      // `go` swaps the menu for the next sheet in one store update, so no close is needed.
      // Participants have a page instead of a sheet: there the menu must be closed before the
      // route changes.
      if (leadsTo !== 'participants') return menu.go(leadsTo)
      menu.close()
      router.push(`/group-info/${conversationId}`)
    },
  }))
  const openInfo = () => router.push('/rooms/[roomId]/info', { roomId: conversationId })
  const ofAgents = agents ? aiRoomEntries(agents, openInfo) : []
  return (
    <>
      <SecureActionSheet
        desktopCentered
        visible={open === 'menu'}
        title={chat.title}
        subtitle="Настройки защищённого чата"
        onClose={menu.close}
        actions={[
          first,
          ...ofAgents.map(({ onPress, ...entry }) => ({
            ...entry,
            // The handlers of the room know nothing of this menu, so closing it is added around
            // them.
            onPress() {
              menu.close()
              onPress()
            },
          })),
          ...rest,
        ]}
      />
      <RetentionSheet
        visible={open === 'retention'}
        currentMinutes={chat.retentionMinutes}
        canManage={chat.canManageRetention !== false}
        busy={busy === 'retention'}
        onClose={menu.close}
        onSave={(minutes) => void menu.saveRetention(minutes)}
      />
      <SoundSheet
        mute={muteOf(chat, at)}
        visible={open === 'sound'}
        onClose={menu.close}
        onMute={(forMs) => void menu.mute(forMs)}
      />
      <ConfirmSheet
        visible={open === 'clear'}
        title="Удалить всю историю?"
        message={
          isGroup
            ? 'Все сообщения и зашифрованные вложения будут удалены для участников группы. Сама группа останется.'
            : 'Все сообщения и зашифрованные вложения будут удалены для обоих участников. Сам чат останется.'
        }
        confirmLabel="Удалить историю"
        busy={busy === 'clear'}
        onClose={menu.close}
        onConfirm={() => void menu.clearHistory()}
      />
      <ConfirmSheet
        {...questions[removalOf(chat, userId)]}
        visible={open === 'remove'}
        onClose={menu.close}
        onConfirm={() => {
          // Not awaited: up to its call to the service `remove` runs synchronously, so the sheet
          // is closed and the request is made before the route changes. A refusal is told by an
          // alert.
          void menu.remove()
          router.startOver('/chats')
        }}
      />
    </>
  )
}

/**
 * The keys are the results of `removalOf`; a new result needs its texts here as well as in both
 * `removals` tables.
 */
const questions = {
  leave: {
    title: 'Покинуть группу?',
    message: 'Группа исчезнет только у вас. Остальные участники продолжат переписку.',
    confirmLabel: 'Покинуть',
  },
  deleteGroup: {
    title: 'Удалить группу?',
    message: 'Будут удалены сообщения и зашифрованные вложения для всех участников. Это нельзя отменить.',
    confirmLabel: 'Удалить группу',
  },
  deleteChat: {
    title: 'Удалить чат?',
    message: 'Будут удалены сообщения и зашифрованные вложения для обоих участников. Это нельзя отменить.',
    confirmLabel: 'Удалить чат',
  },
}
