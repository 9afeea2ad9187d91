/*
 * Lets a signed-in person use an invitation from a link. A press sends the token; an answer with a
 * chat id leads straight into that chat, and one without it leaves the person here with a line
 * saying whether they have joined or must wait for approval.
 */
import { useState } from 'react'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { messageOf } from '../client/errors.ts'
import { useCloud, useCloudClient } from '../CloudProvider.tsx'
import { CloudButton, CloudPage, CloudText } from '../kit/index.ts'

export const ChannelInviteScreen = () => (
  <CloudPage title="Приглашение в канал">
    <Invite token={useScreenParams().token ?? ''} />
  </CloudPage>
)

function Invite({ token }: { token: string }) {
  const { call } = useCloudClient()
  const { refresh } = useCloud()
  const router = useRouter()
  // Made once per mounted screen, so another press after a failure repeats the same request id
  // instead of posing as a new request.
  const [requestId] = useState(() => crypto.randomUUID())
  const [outcome, setOutcome] = useState('')
  const [isJoining, setIsJoining] = useState(false)
  const [isUsed, setIsUsed] = useState(false)

  async function join() {
    setIsJoining(true)
    try {
      const { chat_id: id, status } = await call('joinInvite', { token }, requestId)
      // Set only after success: the button then stays disabled, while a failed attempt can be
      // pressed again.
      setIsUsed(true)
      void refresh()
      if (id) return router.replace('/cloud/[id]', { id })
      setOutcome(
        status === 'pending'
          ? 'Заявка отправлена. Дождитесь одобрения администратора.'
          : 'Вы вступили в канал. Он появится в списке чатов.',
      )
    } catch (error) {
      setOutcome(messageOf(error, 'Операция не выполнена'))
    } finally {
      setIsJoining(false)
    }
  }

  return (
    <>
      <CloudText>По этой ссылке можно вступить в канал или отправить заявку его администратору.</CloudText>
      <div role="status">{outcome && <CloudText>{outcome}</CloudText>}</div>
      <CloudButton title="Присоединиться" busy={isJoining} disabled={isUsed} onPress={() => void join()} />
    </>
  )
}
