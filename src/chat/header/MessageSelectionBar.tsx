/*
 * Shows how many messages are chosen and what can be done with them. The selection holds only ids;
 * they are matched here against the conversation's messages in the messenger's state, and the
 * resulting list is what forwarding, copying and deleting receive. While a deletion runs, the
 * actions are disabled and a spinner stands in for the delete button.
 */
import { arrowRedoOutline, close, copyOutline, happyOutline, trashOutline } from 'ionicons/icons'

import { useMessengerState, type Message } from '../../messaging/index.ts'
import { IconButton, Spinner } from '../../ui/index.ts'
import { copyable, isOwnMessage } from '../actions/operations.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './ChatHeader.module.css'

/**
 * One shared empty list, so the selector gives back the same value each time while the
 * conversation has no messages.
 */
const NOTHING: readonly Message[] = []

export function MessageSelectionBar() {
  const { selection, operations, forwarding, takeOut, actions, conversationId, userId } = useChat()
  const ids = useSlice(selection, (state) => state.ids)
  const busy = useSlice(operations, ({ deleting }) => deleting)
  // Hides the browser's global window within this component.
  const window = useMessengerState(({ messages }) => messages[conversationId] ?? NOTHING)
  // An id without a message in this list isn't counted or acted on. The order is that of the list,
  // not that in which messages were pressed.
  const chosen = window.filter(({ id }) => ids.has(id))
  // One message of somebody else's is enough to change the hint. With nothing chosen it is false,
  // since every holds for an empty list.
  const hasForeign = !chosen.every((message) => isOwnMessage(message, userId))
  // Set only when exactly one is chosen; reacting and copying an image depend on it.
  const [only] = chosen.length === 1 ? chosen : []

  return (
    <header className={css.header}>
      <div className={css.wideBar}>
        <IconButton icon={close} label="Отменить выбор" onPress={selection.clear} />
        <div className={css.names}>
          <h2>Выбрано: {chosen.length}</h2>
          <span>
            {hasForeign ? 'Удалять можно только свои сообщения' : 'Нажимайте на сообщения, чтобы добавить'}
          </span>
        </div>
        {only && (
          <IconButton
            icon={happyOutline}
            label="Выбрать реакцию"
            disabled={busy}
            onPress={() => actions.set(only)}
          />
        )}
        <IconButton
          icon={arrowRedoOutline}
          label={`Переслать выбранные сообщения: ${chosen.length}`}
          disabled={busy}
          onPress={() => forwarding.ask(chosen)}
        />
        {only?.kind === 'image' && only.attachment?.localUri && (
          <IconButton
            icon={copyOutline}
            label="Копировать изображение"
            disabled={busy}
            onPress={() => void takeOut.copyImage(only).then((isCopied) => isCopied && selection.clear())}
          />
        )}
        {copyable(chosen).length > 0 && (
          <IconButton
            icon={copyOutline}
            label="Скопировать выбранный текст"
            disabled={busy}
            onPress={() => {
              // The list was made during this render, so clearing the selection right after
              // doesn't take the messages away from the copying.
              void operations.copy(chosen)
              selection.clear()
            }}
          />
        )}
        {busy ? (
          <span className={css.busy}>
            <Spinner />
          </span>
        ) : (
          <IconButton
            icon={trashOutline}
            label={`Удалить выбранные сообщения: ${chosen.length}`}
            className={css.delete}
            onPress={() => operations.askToDelete(chosen)}
          />
        )}
      </div>
    </header>
  )
}
