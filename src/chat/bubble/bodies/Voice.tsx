import { ellipsisHorizontal } from 'ionicons/icons'

import { VoiceMessage } from '../../../media/voice/VoiceMessage.tsx'
import { IconButton } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './Voice.module.css'

export const audio: Body = { frameOf: () => 'bubble', View: Voice, guess: () => 70 }

function Voice({ message, own }: BodyProps<FileMessage>) {
  const { voices, playing, actions } = useChat()
  const isInCall = useSlice(playing, () => playing.isWaitingFor('call'))
  const { localUri, encryptedPath, durationMs } = message.attachment
  return (
    <span className={own ? css.own : css.place}>
      <VoiceMessage
        playback={voices}
        id={message.id}
        durationMs={durationMs}
        available={!!localUri || !!encryptedPath}
        disabled={isInCall}
      />
      <IconButton
        icon={ellipsisHorizontal}
        iconSize={16}
        label="Действия с голосовым сообщением"
        className={css.more}
        data-control
        onPress={() => actions.set(message)}
      />
    </span>
  )
}
