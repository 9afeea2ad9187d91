/*
 * Shows a pressable quote of the message being answered, looked up by its id. While that message
 * can't be found, author and text fall back to general labels, and the press keeps working,
 * because the jump needs the id alone.
 */
import type { MouseEvent } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { localizedMessageText, useMembers, useMessage, varietyOf } from '../../messaging/index.ts'
import { isOwnMessage } from '../actions/operations.ts'
import { useChat } from '../useChat.ts'
import css from './ReplyQuote.module.css'

/** The message that this one answers; it may lie far up, and not be loaded. */
export function ReplyQuote({ messageId }: { messageId: string }) {
  const { t } = useTranslation()
  const { conversationId, userId, follow } = useChat()
  const original = useMessage(conversationId, messageId)
  const members = useMembers(conversationId)

  // The agent is tested before the sender, so an agent's message carries the agent's name whatever
  // its sender id is.
  function author() {
    if (!original) return t('chatNavigation.original')
    if (original.agent) return original.agent.name
    if (isOwnMessage(original, userId)) return 'Вы'
    return members?.find(({ id }) => id === original.senderId)?.displayName ?? 'Участник'
  }

  function open(event: MouseEvent) {
    // Handlers further up must not take this as a press on the answering message.
    event.stopPropagation()
    void follow.jumpToMessage(messageId)
  }

  return (
    <button
      type="button"
      tabIndex={-1}
      className={css.quote}
      aria-label={t('chatNavigation.openOriginal')}
      onClick={open}
    >
      <b>{author()}</b>
      <span>
        {original
          ? localizedMessageText(varietyOf(original), original.plaintext, t)
          : t('chatNavigation.openOriginal')}
      </span>
    </button>
  )
}
