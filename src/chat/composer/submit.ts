// Sends what the composer holds. It counts as sent as soon as it stands in the chat: the composer is empty again in
// that very moment, and the next text never has to wait.
import type { MessengerActions } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import type { Draft } from './draft.ts'

export function createSubmit({
  conversationId,
  messenger,
  draft,
  playSendSound,
  isShown,
  showAlert,
}: {
  conversationId: string
  messenger: Pick<MessengerActions, 'sendText' | 'editText'>
  draft: Draft
  playSendSound: () => void
  isShown: () => boolean
  showAlert: (title: string, message: string) => void
}) {
  return async function submitComposer(): Promise<void> {
    if (!draft.store.getState().text.trim()) return
    const { content, putBack } = draft.take()
    const { text, replyTo, editing } = content
    try {
      if (editing) {
        await messenger.editText(conversationId, editing.id, text.trim())
      } else {
        await messenger.sendText(conversationId, text.trim(), replyTo?.id)
        playSendSound()
      }
    } catch (error) {
      putBack()
      if (isShown())
        showAlert(editing ? 'Не удалось изменить' : 'Не отправлено', errorText(error, 'Проверьте соединение'))
    }
  }
}
