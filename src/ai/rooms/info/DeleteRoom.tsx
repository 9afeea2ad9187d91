import { trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useMessenger } from '../../../messaging/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { Icon } from '../../../ui/index.ts'
import { ConfirmSheet } from '../../../ui/sheets/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { ActionRow, useAlerts } from '../../kit/index.ts'
import css from './DeleteRoom.module.css'

/** For its owner. */
export function DeleteRoom({ roomId }: { roomId: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { deleteConversation } = useMessenger()
  const { tellFailure } = useAlerts()
  const [isAsking, setIsAsking] = useState(false)
  const [isDeleting, setIsDeleting] = useState(false)

  async function remove() {
    setIsDeleting(true)
    try {
      await deleteConversation(roomId)
      await platform.deleteRoom(roomId).catch(() => {}) // the room is gone: what this computer knew of it harms nobody
      router.startOver('/chats')
    } catch (error) {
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
