// Sends what the composer holds. It counts as sent as soon as it stands in the chat: the composer is empty again in
// that very moment, and the next text never has to wait.
import type { MessengerActions } from '../../messaging/index.ts'
import { errorText } from '../../ui/errorText.ts'
import type { AiRoom } from '../aiRoom.ts'
import { hasContent, type Content, type Draft } from './draft.ts'

export function createSubmit({
  conversationId,
  messenger,
  draft,
  aiRoom,
  playSendSound,
  isShown,
  showAlert,
}: {
  conversationId: string
  messenger: Pick<MessengerActions, 'sendText' | 'sendAttachment' | 'sendImageAlbum' | 'editText'>
  draft: Draft
  /** Its agents read along. */
  aiRoom: Pick<AiRoom, 'begin'>
  playSendSound: () => void
  isShown: () => boolean
  showAlert: (title: string, message: string) => void
}) {
  /** The id of what was sent; an album goes by its first photo. */
  async function send({ text, files, replyTo }: Content): Promise<string | void> {
    const words = text.trim()
    const [file] = files
    if (files.length > 1)
      return messenger.sendImageAlbum(conversationId, [...files], words || undefined, replyTo?.id)
    if (file)
      return messenger.sendAttachment(conversationId, { ...file, caption: words || undefined }, replyTo?.id)
    return messenger.sendText(conversationId, words, replyTo?.id)
  }

  return async function submitComposer(): Promise<void> {
    if (!hasContent(draft.store.getState())) return
    const { content, putBack, letGo } = draft.take()
    const { editing } = content
    const request = editing ? undefined : aiRoom.begin(content)
    try {
      if (editing) {
        await messenger.editText(conversationId, editing.id, content.text.trim())
      } else {
        const messageId = await send(content)
        playSendSound()
        request?.sent(messageId ?? undefined)
      }
    } catch (error) {
      request?.failed()
      putBack()
      if (!isShown()) return
      if (content.files.length > 1)
        showAlert('Фотографии не отправлены', errorText(error, 'Повторите отправку'))
      else
        showAlert(editing ? 'Не удалось изменить' : 'Не отправлено', errorText(error, 'Проверьте соединение'))
    } finally {
      letGo()
    }
  }
}
