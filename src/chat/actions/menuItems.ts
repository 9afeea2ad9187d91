/*
 * Builds the list of menu entries for one message from its kind, status, sender and attachment.
 * Each entry carries its own action, handed to the selection, draft, operations, forwarding or
 * takeOut of the chat. The list is a snapshot: a later change of status or selection shows only
 * when it is built again.
 */
import {
  arrowRedoOutline,
  arrowUndoOutline,
  checkmarkCircleOutline,
  copyOutline,
  createOutline,
  downloadOutline,
  expandOutline,
  refreshOutline,
  trashOutline,
} from 'ionicons/icons'

import { extensionOf } from '../../media/saving/formats.ts'
import { varietyOf, type Message } from '../../messaging/index.ts'
import type { IconDrawing } from '../../ui/index.ts'
import { bodies } from '../bubble/bodies/index.ts'
import type { ChatView } from '../view.ts'
import { isOwnMessage } from './operations.ts'

export type MenuItem = {
  id: string
  label: string
  icon: IconDrawing
  danger?: true
  /**
   * Gets the message when it is called, so an entry doesn't hold on to the one it was built for.
   */
  run: (message: Message) => void
}

/** What can be done with a message. */
export function menuItems(message: Message, chat: ChatView): MenuItem[] {
  const { userId, selection, draft, operations, forwarding, takeOut } = chat
  const { id, kind, status, forwardedFrom, agent, attachment } = message
  const variety = varietyOf(message)
  // True only with an attachment that has a local file. The entries below rely on it before they
  // read attachment.mimeType.
  const isHere = !!attachment?.localUri
  const isOwn = isOwnMessage(message, userId)
  const isText = kind === 'text'
  const isSelected = selection.store.getState().ids.has(id)
  // Conditions that fail leave false in place, which keeps the order fixed. An unselected, failed
  // text of one's own, neither forwarded nor from an agent, gives retry, select, reply, copy,
  // forward, edit, delete.
  const items: (MenuItem | false)[] = [
    status === 'failed' && {
      id: 'retry',
      label: 'Отправить ещё раз',
      icon: refreshOutline,
      run: (it) => void operations.retry(it),
    },
    isHere &&
      (variety === 'image' || variety === 'video') && {
        id: 'open',
        label: variety === 'image' ? 'Открыть фото' : 'Открыть видео',
        icon: expandOutline,
        // Does nothing where that body defines no press.
        run: (it) => bodies[variety].press?.run(it, chat),
      },
    isSelected
      ? {
          id: 'unselect',
          label: 'Снять выделение',
          icon: checkmarkCircleOutline,
          run: selection.toggle,
        }
      : { id: 'select', label: 'Выделить', icon: checkmarkCircleOutline, run: selection.start },
    { id: 'reply', label: 'Ответить', icon: arrowUndoOutline, run: draft.reply },
    isText && {
      id: 'copy',
      label: 'Копировать',
      icon: copyOutline,
      run: (it) => void operations.copy([it]),
    },
    isHere &&
      kind === 'image' && {
        id: 'copy-image',
        label: 'Копировать изображение',
        icon: copyOutline,
        run: (it) => void takeOut.copyImage(it),
      },
    isHere &&
      kind !== 'document' && // which is saved under its own name where it is opened
      !!extensionOf(attachment.mimeType) && {
        id: 'save-media',
        label: 'Сохранить как…',
        icon: downloadOutline,
        run: (it) => void takeOut.save(it),
      },
    { id: 'forward', label: 'Переслать', icon: arrowRedoOutline, run: (it) => forwarding.ask([it]) },
    isOwn &&
      isText &&
      !forwardedFrom &&
      !agent && { id: 'edit', label: 'Изменить', icon: createOutline, run: draft.edit },
    isOwn && {
      id: 'delete',
      label: 'Удалить',
      icon: trashOutline,
      danger: true,
      run: (it) => operations.askToDelete([it]),
    },
  ]
  return items.filter((item) => item !== false)
}
