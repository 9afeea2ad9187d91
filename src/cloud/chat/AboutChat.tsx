/*
 * Shows the kind-dependent head of an open chat. A bot gets a single button that flips its blocked
 * state, while a channel gets a card whose buttons depend on subscription, ownership and
 * permissions. Both read the busy flag from the store of the shared view and act through that
 * view's methods, so no state is kept here. Results come back as a new chat prop or through the
 * store.
 */
import { useStore } from 'zustand'
import type { CloudChat } from '../../../supabase/functions/_cloud/contract.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { CloudAvatar, CloudButton, CloudCard, CloudText } from '../kit/index.ts'
import css from './AboutChat.module.css'
import type { CloudChatView } from './cloudChat.ts'

type Props = { chat: CloudChat; view: CloudChatView }

/** What stands above the messages: whose chat it is, and what can be done with it. */
export function AboutChat({ chat, view }: Props) {
  const busy = useStore(view.store, (state) => state.busy)
  // A missing blocked field counts as not blocked, so the button then offers to block and calls
  // view.block(true).
  const { kind, avatar_file_id, blocked = false } = chat
  return (
    <>
      <div className={css.about}>
        <CloudAvatar of={{ id: view.chatId, kind }} fileId={avatar_file_id} />
        <CloudText quiet>
          {kind === 'bot'
            ? 'Сообщения в этом чате получает владелец бота.'
            : 'Публикации канала обрабатываются сервером.'}{' '}
          Сквозное шифрование здесь не используется.
        </CloudText>
      </div>
      {kind === 'channel' ? (
        <AboutChannel chat={chat} view={view} />
      ) : (
        <CloudButton
          secondary
          title={blocked ? 'Разрешить взаимодействие' : 'Заблокировать бота'}
          disabled={busy}
          onPress={() => void view.block(!blocked)}
        />
      )}
    </>
  )
}

function AboutChannel({ chat, view }: Props) {
  const router = useRouter()
  const busy = useStore(view.store, (state) => state.busy)
  // With the empty default an ordinary reader has length 0 and sees no management button; an
  // owner, or an administrator with even one permission, does.
  const { description, member_count = 0, subscribed, is_owner, permissions = [] } = chat

  async function leave() {
    // Navigation waits for leave() to report success, so a refusal keeps the reader here.
    // Replacing the entry keeps the back button from returning to the channel just left.
    if (await view.leave()) router.replace('/(tabs)/chats')
  }

  return (
    <CloudCard>
      <CloudText>
        {description && `${description}\n`}Подписчиков: {member_count}
      </CloudText>
      <div className={css.buttons}>
        {subscribed ? (
          <CloudButton secondary title="Выключить уведомления" onPress={() => void view.mute(true)} />
        ) : (
          <CloudButton title="Подписаться" disabled={busy} onPress={() => void view.subscribe()} />
        )}
        <CloudButton secondary title="Включить уведомления" onPress={() => void view.mute(false)} />
        {(is_owner || permissions.length > 0) && (
          <CloudButton
            secondary
            title="Управление каналом"
            onPress={() => router.push('/channels/[id]', { id: view.chatId })}
          />
        )}
        {subscribed && !is_owner && <CloudButton secondary title="Отписаться" onPress={() => void leave()} />}
      </div>
    </CloudCard>
  )
}
