import {
  arrowRedoOutline,
  arrowUndoOutline,
  checkmarkCircleOutline,
  copyOutline,
  createOutline,
  refreshOutline,
  trashOutline,
} from 'ionicons/icons'

import type { Message } from '../../messaging/index.ts'
import type { IconDrawing } from '../../ui/index.ts'
import type { ChatView } from '../view.ts'
import { isOwnMessage } from './operations.ts'

export type MenuItem = {
  id: string
  label: string
  icon: IconDrawing
  danger?: true
  run: (message: Message) => void
}

type View = Pick<ChatView, 'userId' | 'selection' | 'draft' | 'operations' | 'forwarding'>

/** What can be done with a message. */
export function menuItems(
  message: Message,
  { userId, selection, draft, operations, forwarding }: View,
): MenuItem[] {
  const { id, kind, status, forwardedFrom, agent } = message
  const isOwn = isOwnMessage(message, userId)
  const isText = kind === 'text'
  const isSelected = selection.store.getState().ids.has(id)
  const items: (MenuItem | false)[] = [
    status === 'failed' && {
      id: 'retry',
      label: 'Отправить ещё раз',
      icon: refreshOutline,
      run: (it) => void operations.retry(it),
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
