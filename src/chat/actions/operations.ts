// What can be done with messages that stand in the chat. Each step is shown at once; a refusal is told, and what it
// concerned is there again.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import type { Message, MessengerActions } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { hapticConfirm, hapticSelection, hapticWarning } from '../../ui/index.ts'

const CHECK_CONNECTION = 'Проверьте соединение'

type State = {
  /** Waiting for a yes or no. */
  toDelete: readonly Message[]
  /**
   * True from the moment a deletion is confirmed until the messenger has answered; askToDelete
   * ignores requests meanwhile.
   */
  deleting: boolean
}

export function createOperations({
  conversationId,
  userId,
  messenger,
  writeClipboard,
  messagesDeleted,
  showAlert,
}: {
  conversationId: string
  userId: string
  messenger: Pick<MessengerActions, 'deleteMessages' | 'toggleReaction' | 'retryMessage'>
  writeClipboard: (text: string) => Promise<void>
  messagesDeleted: (ids: ReadonlySet<string>) => void
  showAlert: (title: string, message?: string) => void
}) {
  const store = createStore<State>(() => ({ toDelete: [], deleting: false }))

  return {
    store,

    async react(message: Message, emoji: string) {
      if (message.status === 'sending') return
      hapticSelection()
      try {
        await messenger.toggleReaction(conversationId, message.id, emoji)
      } catch (error) {
        showAlert('Реакция не сохранена', errorText(error, CHECK_CONNECTION))
      }
    },

    // Joins the texts with line breaks in the order given. Without any text to copy it ends
    // silently, leaving the clipboard as it was.
    async copy(messages: readonly Message[]) {
      const texts = copyable(messages)
      if (!texts.length) return
      try {
        await writeClipboard(texts.join('\n'))
        hapticConfirm()
      } catch {
        showAlert(i18n.t('common.error'))
      }
    },

    async retry(message: Message) {
      try {
        await messenger.retryMessage(conversationId, message.id)
      } catch (error) {
        showAlert('Не отправлено', errorText(error, CHECK_CONNECTION))
      }
    },

    askToDelete(messages: readonly Message[]) {
      if (store.getState().deleting) return
      // An empty list passes this check too, and then simply leaves nothing to delete.
      if (messages.every((message) => isOwnMessage(message, userId)))
        return store.setState({ toDelete: messages })
      showAlert(
        'Есть чужие сообщения',
        'В личных и групповых чатах удалить для всех можно только свои сообщения. Снимите чужие сообщения с выбора и повторите.',
      )
    },
    keep: () => store.setState({ toDelete: [] }),

    // Takes the ids out of the store first, then empties it before waiting, so a second call finds
    // nothing and sends no second request.
    async deleteAsked() {
      const { toDelete } = store.getState()
      if (!toDelete.length) return
      const ids = toDelete.map(({ id }) => id)
      store.setState({ toDelete: [], deleting: true })
      // Runs before the request, so the selection is already cleared while the messenger works. A
      // failure doesn't bring it back here.
      messagesDeleted(new Set(ids))
      try {
        await messenger.deleteMessages(conversationId, ids)
        hapticWarning()
      } catch (error) {
        const title = ids.length > 1 ? 'Сообщения не удалены' : 'Не удалось удалить'
        showAlert(title, errorText(error, CHECK_CONNECTION))
      } finally {
        // Also after a failure, or no further deletion could be asked for.
        store.setState({ deleting: false })
      }
    },
  }
}

/**
 * A message counts as one's own under the real user id or under the literal 'me'.
 */
export const isOwnMessage = ({ senderId }: Message, userId: string) =>
  senderId === userId || senderId === 'me'

/**
 * Keeps non-blank texts only. Trimming is just for the test: ' a ' is copied with its spaces,
 * while '  ' is dropped.
 */
export const copyable = (messages: readonly Message[]) =>
  messages
    .filter(({ kind, plaintext }) => kind === 'text' && plaintext.trim())
    .map(({ plaintext }) => plaintext)
