/*
 * Shows what a link to a bot or public channel leads to and opens it on a press. The effect first
 * resolves the username into `found`, which supplies the title and description and enables the
 * button. Opening then goes to the channel directly, or starts the bot and goes to the chat that
 * this returns.
 */
import { useEffect, useState } from 'react'
import type { CloudDestination as Destination } from '../../../supabase/functions/_cloud/contract.ts'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { CloudError, messageOf } from '../client/errors.ts'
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

/**
 * Mounted under a key of kind and username, so another link begins with empty state and a fresh
 * request id. It asks as soon as it is there, which is why `SignedInOnly` stands around it and not
 * just inside `CloudPage`.
 */
function DestinationPage({ kind, username }: Props) {
  const { call } = useCloudClient()
  const router = useRouter()
  const [requestId] = useState(() => crypto.randomUUID())
  const [found, setFound] = useState<Destination>()
  const [error, setError] = useState('')
  const [isUnreached, setIsUnreached] = useState(false)
  const [isStarting, setIsStarting] = useState(false)
  // Raising it is what makes the effect run again with the same link.
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    let isCurrent = true
    async function resolve() {
      try {
        const destination = await call('resolve', { kind, username })
        // An answer for an earlier attempt, or one that arrives after leaving, is ignored.
        if (!isCurrent) return
        setFound(destination)
        setError('')
      } catch (error) {
        if (!isCurrent) return
        setError(messageOf(error, FAILED))
        // Only a `NETWORK` failure offers another try. After any other one the usual button stays,
        // disabled because nothing was found.
        setIsUnreached(error instanceof CloudError && error.code === 'NETWORK')
      }
    }
    void resolve()
    return () => {
      isCurrent = false
    }
  }, [call, kind, username, attempt])

  function resolveAgain() {
    // Puts the disabled opening button back in place of the retry button while the new attempt
    // runs. The old error stays in sight until an answer replaces or clears it.
    setIsUnreached(false)
    setAttempt(attempt + 1)
  }

  async function open({ id }: Destination) {
    // A channel needs no request here, as its own id is the address.
    if (kind === 'channel') return router.replace('/cloud/[id]', { id })
    setIsStarting(true)
    try {
      const chat = await call('start', { bot_id: id }, requestId)
      // The address takes the id of the chat that was started, not the bot's.
      router.replace('/cloud/[id]', { id: chat.id })
    } catch (error) {
      setError(messageOf(error, FAILED))
    }
    // Reached after a failure too, since the error is caught above, so the button can be pressed
    // again.
    setIsStarting(false)
  }

  return (
    <CloudPage title={found?.name ?? 'Открыть в Talvek'}>
      {found?.description && <CloudText>{found.description}</CloudText>}
      {error && <CloudText error>{error}</CloudText>}
      <CloudText quiet>{kinds[kind].about}</CloudText>
      {isUnreached && !found ? (
        <CloudButton title="Повторить загрузку" onPress={resolveAgain} />
      ) : (
        <CloudButton
          title={kinds[kind].open}
          disabled={!found}
          busy={isStarting}
          onPress={() => found && void open(found)}
        />
      )}
    </CloudPage>
  )
}

export const BotLinkScreen = () => <CloudDestination kind="bot" username={useScreenParams().username ?? ''} />
export const ChannelLinkScreen = () => (
  <CloudDestination kind="channel" username={useScreenParams().username ?? ''} />
)
