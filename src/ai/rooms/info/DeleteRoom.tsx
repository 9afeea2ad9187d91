/*
 * Shows the row that deletes a room and asks before doing it. Once confirmed, the parent is handed
 * the room, the conversation is deleted, then the platform's own record of it, and the app starts
 * over at the chats.
 */
import { trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { type Conversation, useMessenger } from '../../../messaging/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { Icon } from '../../../ui/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { ActionRow, useAlerts } from '../../kit/index.ts'
import css from './DeleteRoom.module.css'

type Props = {
  room: Conversation
  /** With the room while it is being deleted; without, if that failed. */
  onLeaving: (room?: Conversation) => void
}

/** For its owner. */
export function DeleteRoom({ room, onLeaving }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { deleteConversation } = useMessenger()
  const { tellFailure } = useAlerts()
  const [isAsking, setIsAsking] = useState(false)
  const [isDeleting, setIsDeleting] = useState(false)

  // Only a failure to delete the conversation counts as one. The sheet is not closed then, so the
  // owner can confirm again.
  async function remove() {
    setIsDeleting(true)
    // Told before the deletion, because the room may drop out of the conversation list while the
    // call still runs, and the parent needs it to keep this component on screen.
    onLeaving(room)
    try {
      await deleteConversation(room.id)
      // Comes after the conversation is gone, and has its own catch so that a failure here cannot
      // lead to the error branch below.
      await platform.deleteRoom(room.id).catch(() => {}) // the room is gone: what this computer knew of it harms nobody
      router.startOver('/chats')
    } catch (error) {
      // Without a room, the parent goes back to relying on the list alone.
      onLeaving()
      tellFailure(t('aiPlatform.room.deleteError'), error)
    }
    setIsDeleting(false)
  }

  return (
    <>
      <ActionRow
        icon={trashOutline}
        leading={
          <span className={css.tile}>
            <Icon icon={trashOutline} />
          </span>
        }
        title={t('aiPlatform.room.deleteAction')}
        subtitle={t('aiPlatform.room.deleteHint')}
        onPress={() => setIsAsking(true)}
      />
      <ConfirmSheet
        visible={isAsking}
        title={t('aiPlatform.room.deleteTitle')}
        message={t('aiPlatform.room.deleteConfirm')}
        confirmLabel={t('aiPlatform.room.deleteAction')}
        busy={isDeleting}
        onClose={() => setIsAsking(false)}
        onConfirm={() => void remove()}
      />
    </>
  )
}
