import { lockClosedOutline } from 'ionicons/icons'

import { useMessengerState } from '../../../messaging/index.ts'
import { Icon } from '../../../ui/index.ts'
import { useChat } from '../../useChat.ts'
import css from './blank.module.css'

const KEY_PENDING = 'Ключ ожидает устройство'

export function EmptyHistory() {
  const { conversationId } = useChat()
  const keyPending = useMessengerState(
    ({ conversations }) => conversations.find(({ id }) => id === conversationId)?.lastMessage === KEY_PENDING,
  )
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
