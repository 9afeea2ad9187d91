/*
 * Fills the chat's place with one centred notice and chooses between two texts: the key of this
 * chat is still being restored, or nothing has been written yet.
 */
import { lockClosedOutline } from 'ionicons/icons'

import { useConversation } from '../../../messaging/index.ts'
import { Icon } from '../../../ui/index.ts'
import { useChat } from '../../useChat.ts'
import css from './blank.module.css'

export function EmptyHistory() {
  const { conversationId } = useChat()
  // A conversation that is not there yields undefined here, and the invitation to start writing is
  // shown.
  const keyPending = useConversation(conversationId)?.keyMissing
  return (
    <div className={css.ground}>
      <div className={css.empty}>
        <Icon icon={lockClosedOutline} size={28} />
        <h3>{keyPending ? 'Восстанавливаем ключ чата' : 'Начните переписку'}</h3>
        <p>
          {keyPending
            ? 'Сообщения не удалены. Откройте Talvek на устройстве участника, где этот чат читается — ключ безопасно появится здесь автоматически.'
            : 'Текст, фото, видео и голосовые защищаются на этом устройстве.'}
        </p>
      </div>
    </div>
  )
}
