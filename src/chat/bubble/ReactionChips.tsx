/*
 * Draws a button for each reaction of a message: the emoji, the initial of the first person in its
 * list, and the number of people once there is more than one. A press hands the emoji to
 * `operations.react`. No state is kept here; the chips follow `message.reactions`.
 */
import type { MouseEvent } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { AnimatedEmoji } from '../../media/emoji/index.ts'
import { useMembers, type Message, type MessageReaction } from '../../messaging/index.ts'
import { usePicturesMove } from '../media/usePicturesMove.ts'
import { useChat } from '../useChat.ts'
import css from './ReactionChips.module.css'

export function ReactionChips({ message }: { message: Message }) {
  const { t } = useTranslation()
  const { conversationId, userId, operations } = useChat()
  const mayMove = usePicturesMove()
  const members = useMembers(conversationId)

  function initial({ userIds: [first] }: MessageReaction) {
    const member = members?.find(({ id }) => id === first)
    // `||` passes over empty names as well as missing ones, which leaves '?' for an unknown person
    // other than the user.
    const name = member?.displayName || member?.handle || (first === userId ? t('common.you') : '?')
    // Array.from splits by code points, so a name that starts with an emoji isn't cut in the
    // middle of a surrogate pair.
    return Array.from(name)[0].toUpperCase()
  }

  return (
    <span className={css.chips}>
      {message.reactions?.map((reaction) => {
        const { emoji, userIds } = reaction
        return (
          <button
            key={emoji}
            type="button"
            tabIndex={-1}
            className={userIds.includes(userId) ? css.mine : css.reaction}
            aria-label={`Реакция ${emoji}, ${userIds.length}`}
            onClick={(event: MouseEvent) => {
              event.stopPropagation()
              void operations.react(message, emoji)
            }}
          >
            <AnimatedEmoji emoji={emoji} size={18} active={mayMove} playKey={userIds.join(':')} />
            <i>{initial(reaction)}</i>
            {userIds.length > 1 && userIds.length}
          </button>
        )
      })}
    </span>
  )
}
