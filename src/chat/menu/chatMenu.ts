// What can be done with the chat as a whole: its menu, and the sheets that the entries lead to. One of them is open at
// a time.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import type { Conversation, MessengerActions } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { hapticConfirm, hapticWarning } from '../../ui/index.ts'
import type { Layers } from '../layers.ts'

const CHECK_CONNECTION = 'Проверьте соединение'

export type MenuStep = 'menu' | 'retention' | 'sound' | 'clear' | 'remove'

type State = {
  open: MenuStep | null
  /** When it was opened: what it tells holds for that moment. */
  at: number
  /** What the service is being asked for. */
  busy: MenuStep | null
}

export type ChatMenu = ReturnType<typeof createChatMenu>

export function createChatMenu({
  conversationId,
  userId,
  conversation,
  messenger,
  layers,
  historyCleared,
  showAlert,
  now,
}: {
  conversationId: string
  userId: string
  conversation: () => Conversation | undefined
  messenger: Pick<
    MessengerActions,
    'setRetention' | 'setNotificationSound' | 'clearHistory' | 'leaveGroup' | 'deleteConversation'
  >
  layers: Layers
  historyCleared: () => void
  showAlert: (title: string, message?: string) => void
  now: () => number
}) {
  const store = createStore<State>(() => ({ open: null, at: 0, busy: null }))

  const go = (open: MenuStep) => store.setState({ open, at: now() })
  /** Not while the open sheet waits for an answer. */
  function close() {
    const { open, busy } = store.getState()
    if (open !== busy) store.setState({ open: null })
  }
  layers.add('sheet', { isOpen: () => store.getState().open !== null, close })

  async function run(step: MenuStep, failure: string, work: () => Promise<void>) {
    if (store.getState().busy) return
    store.setState({ busy: step })
    try {
      await work()
    } catch (error) {
      showAlert(failure, errorText(error, CHECK_CONNECTION))
    } finally {
      store.setState({ busy: null })
    }
  }
  const done = () => store.setState({ open: null })

  return {
    store,
    go,
    close,
    open() {
      layers.makeWayFor('sheet')
      go('menu')
    },

    saveRetention: (minutes: number | null) =>
      run('retention', 'Настройка не сохранена', async () => {
        await messenger.setRetention(conversationId, minutes)
        done()
        if (minutes === null)
          showAlert('Автоудаление выключено', 'Новые сообщения больше не будут удаляться по таймеру.')
        else showAlert('Автоудаление включено', `История и новые сообщения удаляются через ${minutes} мин.`)
      }),

    /** For a while, for ever, or not at all. */
    mute: (forMs: number) =>
      run('sound', i18n.t('chat.notificationSoundError'), async () => {
        done()
        const ends = forMs > 0 && forMs < Infinity
        try {
          await messenger.setNotificationSound(conversationId, {
            mutedIndefinitely: forMs === Infinity,
            mutedUntil: ends ? new Date(now() + forMs).toISOString() : null,
          })
          hapticConfirm()
        } catch (error) {
          hapticWarning()
          throw error
        }
      }),

    clearHistory: () =>
      run('clear', 'История не удалена', async () => {
        await messenger.clearHistory(conversationId)
        done()
        historyCleared()
        hapticWarning()
      }),

    /** The chat is off the screen before the service has answered. */
    remove: () => {
      const row = conversation()
      if (!row) return Promise.resolve()
      const { remove, failure } = removals[removalOf(row, userId)]
      return run('remove', failure, async () => {
        done()
        await messenger[remove](conversationId)
        hapticWarning()
      })
    },
  }
}

/** One's own group is deleted for everybody; somebody else's can only be left. */
export function removalOf({ type, ownerId }: Conversation, userId: string) {
  if (type === 'direct') return 'deleteChat'
  return ownerId === userId ? 'deleteGroup' : 'leave'
}

const removals = {
  leave: { remove: 'leaveGroup', failure: 'Не удалось выйти из группы' },
  deleteGroup: { remove: 'deleteConversation', failure: 'Не удалось удалить группу' },
  deleteChat: { remove: 'deleteConversation', failure: 'Не удалось удалить чат' },
} as const
