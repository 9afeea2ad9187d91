import { useEffect, useState } from 'react'
import type { CloudDestination as Destination } from '../../../supabase/functions/_cloud/contract.ts'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { messageOf } from '../client/errors.ts'
import { useCloudClient } from '../CloudProvider.tsx'
import { CloudButton, CloudPage, CloudText, SignedInOnly } from '../kit/index.ts'

const FAILED = 'Операция не выполнена'

const kinds = {
  bot: {
    about: 'Бот. Сообщения в этом чате получает владелец бота. После начала общения бот сможет отвечать вам.',
    open: 'Начать',
  },
  channel: { about: 'Публичный канал. Для подписки нужен аккаунт Talvek.', open: 'Открыть канал' },
}

type Props = { kind: keyof typeof kinds; username: string }

/** Where the link of a bot or a public channel leads: says what it is before anything begins. */
export const CloudDestination = (props: Props) => (
  <SignedInOnly>
    <DestinationPage key={`${props.kind}/${props.username}`} {...props} />
  </SignedInOnly>
)

function DestinationPage({ kind, username }: Props) {
  const { call } = useCloudClient()
  const router = useRouter()
  const [requestId] = useState(() => crypto.randomUUID())
  const [found, setFound] = useState<Destination>()
  const [error, setError] = useState('')
  const [isStarting, setIsStarting] = useState(false)

  useEffect(() => {
    let isCurrent = true
    call('resolve', { kind, username }).then(
      (destination) => isCurrent && setFound(destination),
      (error: unknown) => isCurrent && setError(messageOf(error, FAILED)),
    )
    return () => {
      isCurrent = false
    }
  }, [call, kind, username])

  async function open({ id }: Destination) {
    if (kind === 'channel') return router.replace('/cloud/[id]', { id })
    setIsStarting(true)
    try {
      const chat = await call('start', { bot_id: id }, requestId)
      router.replace('/cloud/[id]', { id: chat.id })
    } catch (error) {
      setError(messageOf(error, FAILED))
    }
    setIsStarting(false)
  }

  return (
    <CloudPage title={found?.name ?? 'Открыть в Talvek'}>
      {found?.description && <CloudText>{found.description}</CloudText>}
      {error && <CloudText error>{error}</CloudText>}
      <CloudText quiet>{kinds[kind].about}</CloudText>
      <CloudButton
        title={kinds[kind].open}
        disabled={!found}
        busy={isStarting}
        onPress={() => found && void open(found)}
      />
    </CloudPage>
  )
}

export const BotLinkScreen = () => <CloudDestination kind="bot" username={useScreenParams().username ?? ''} />
export const ChannelLinkScreen = () => (
  <CloudDestination kind="channel" username={useScreenParams().username ?? ''} />
)
