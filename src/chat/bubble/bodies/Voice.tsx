/*
 * Draws a voice message as a player with a button for its actions beside it. `Player` is a
 * component of its own because it suspends until its code and the playback are loaded; with the
 * Suspense around it alone, the button stays on screen meanwhile.
 */
import { ellipsisHorizontal } from 'ionicons/icons'
import { lazy, Suspense, use } from 'react'

import { IconButton } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './Voice.module.css'

/**
 * `lazy` expects a default export, so the named one is wrapped as such.
 */
const VoiceMessage = lazy(async () => ({
  default: (await import('../../../media/voice/VoiceMessage.tsx')).VoiceMessage,
}))

export const audio: Body = { frameOf: () => 'bubble', View: Voice, guess: () => 65 }

function Voice({ message, own }: BodyProps<FileMessage>) {
  const { actions } = useChat()
  return (
    <span className={own ? css.own : css.place} data-card>
      <Suspense>
        <Player message={message} />
      </Suspense>
      <IconButton
        icon={ellipsisHorizontal}
        iconSize={16}
        label="Действия с голосовым сообщением"
        className={css.more}
        data-control
        disabled={message.status === 'sending'}
        onPress={() => actions.set(message)}
      />
    </span>
  )
}

function Player({ message: { id, attachment } }: { message: FileMessage }) {
  const { voices, playing } = useChat()
  // Disables the player as long as playback is waiting for a call.
  const isInCall = useSlice(playing, () => playing.isWaitingFor('call'))
  // A local file makes the message available even when `isBroken` is set; without one, an
  // encrypted path that isn't broken is needed.
  const { localUri, encryptedPath, isBroken, durationMs } = attachment
  return (
    <VoiceMessage
      playback={use(voices.player())}
      id={id}
      durationMs={durationMs}
      available={!!localUri || (!!encryptedPath && !isBroken)}
      disabled={isInCall}
    />
  )
}
