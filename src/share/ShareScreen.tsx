/*
 * Shows the text taken from the screen's parameters and sends it to the chat that is chosen. Below
 * the preview stands either the list of chats or a notice: files still coming, a failed handover,
 * no text, or no chats. Choosing a chat sends the text and moves on to that chat; a failure shows
 * an alert and clears the choice.
 */
import { useEffect, useState } from 'react'

import { ChatTargets } from '../chat/index.ts'
import { useTranslation } from '../i18n/index.ts'
import { localizedMessageText, useMessenger, useMessengerState } from '../messaging/index.ts'
import { Page } from '../page/layout/Page.tsx'
import { useLeaveGuard, useRouter, useScreenParams } from '../page/navigation/index.ts'
import { errorText } from '../ui/errorText.ts'
import { hapticConfirm, Spinner, useAppAlert } from '../ui/index.ts'
import { sharedText } from './sharedText.ts'
import css from './ShareScreen.module.css'

/** Takes what another program has handed over to one of the chats. */
export function ShareScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { showAlert } = useAppAlert()
  const { store, refresh, sendText, retryMessage } = useMessenger()
  const params = useScreenParams()
  const text = sharedText(params)
  const hasChats = useMessengerState(({ conversations }) => conversations.length > 0)
  const loading = useMessengerState((state) => state.loading)
  // The id of the chat being sent to, null while nothing is under way. Success leaves it set,
  // since the screen moves on then.
  const [target, setTarget] = useState<string | null>(null)
  useLeaveGuard(() => !target)

  useEffect(() => {
    if (!hasChats) void refresh().catch(() => {}) // the list tells of it
  }, [hasChats, refresh])

  async function sendTo(id: string) {
    setTarget(id)
    // What broke off stands there already, and goes on its way again instead of a second time.
    const failed = store
      .getState()
      .messages[id]?.findLast(({ status, plaintext }) => status === 'failed' && plaintext === text)
    try {
      // A failed message in this chat with exactly the same text is retried by its id, the last
      // one if there are several. A chat without messages in the store has none, and the text is
      // sent as new.
      await (failed ? retryMessage(id, failed.id) : sendText(id, text))
      hapticConfirm()
      router.startOver(`/chat/${id}`)
    } catch (error) {
      showAlert('Не удалось отправить', errorText(error, 'Проверьте соединение и повторите попытку.'))
      setTarget(null)
    }
  }

  // The order of the checks matters: while files are pending or have failed there may be no text,
  // and the notice about an empty share would hide the real reason.
  function chats() {
    if (params.pending === '1')
      return <Notice busy title="Готовим публикацию..." hint="Получаем файлы из Telegram или WhatsApp." />
    if (params.failed === '1')
      return (
        <Notice
          title="Не удалось получить публикацию"
          hint="Закройте это окно и повторите отправку из Telegram или WhatsApp."
        />
      )
    if (!text)
      return (
        <Notice
          title="Пустой share"
          hint="Не удалось получить текст или медиафайлы из внешнего приложения."
        />
      )
    // Chats that are already known are offered even while the store is still loading.
    if (!hasChats)
      return loading ? (
        <Notice busy title="Загружаем чаты..." />
      ) : (
        <Notice title="Нет чатов" hint="Создайте чат или группу, чтобы отправлять туда новости." />
      )
    return (
      <section className={css.chats}>
        <ChatTargets
          target={target}
          detailOf={({ lastMessageKind, lastMessage }) =>
            localizedMessageText(lastMessageKind, lastMessage, t)
          }
          onChoose={(id) => void sendTo(id)}
        />
      </section>
    )
  }

  return (
    <Page title="Поделиться в Talvek">
      <section className={css.preview}>
        <h2>
          Будет отправлено <span>{text ? 'текст' : 'нет данных'}</span>
        </h2>
        <p>{text || 'Нет данных для отправки'}</p>
      </section>
      {chats()}
    </Page>
  )
}

const Notice = ({ busy = false, title, hint }: { busy?: boolean; title: string; hint?: string }) => (
  <div className={css.notice} role="status">
    {busy && <Spinner size={24} />}
    <b>{title}</b>
    {hint && <p>{hint}</p>}
  </div>
)
