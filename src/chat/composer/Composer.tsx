import { arrowUndoOutline, close, createOutline } from 'ionicons/icons'
import { lazy, Suspense } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { localizedMessageText, varietyOf } from '../../messaging/index.ts'
import { Icon, IconButton } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import { AttachKey } from './attach/AttachKey.tsx'
import { StagedFiles } from './attach/StagedFiles.tsx'
import css from './Composer.module.css'
import { MessageField } from './MessageField.tsx'
import { ExpressionKey } from './expression/ExpressionPanel.tsx'
import { EndButton } from './recording/EndButton.tsx'

const VoiceRecordingBar = lazy(async () => ({
  default: (await import('./recording/VoiceRecordingBar.tsx')).VoiceRecordingBar,
}))

export function Composer() {
  return (
    <div className={css.composer}>
      <div className={css.field}>
        <Recording />
        <Banner />
        <StagedFiles />
        <div className={css.line}>
          <ExpressionKey className={css.key} />
          <MessageField />
          <AttachKey />
        </div>
      </div>
      <EndButton />
    </div>
  )
}

function Recording() {
  const { recording } = useChat()
  const isShown = useSlice(recording, ({ mode, phase }) => mode === 'audio' && phase === 'recording')
  return (
    isShown && (
      <Suspense>
        <VoiceRecordingBar />
      </Suspense>
    )
  )
}

/** Names the message that is being answered or changed. */
function Banner() {
  const { t } = useTranslation()
  const { draft } = useChat()
  const editing = useSlice(draft, (state) => state.editing)
  const replyTo = useSlice(draft, (state) => state.replyTo)
  const message = editing ?? replyTo
  if (!message) return null

  return (
    <div className={css.banner}>
      <Icon icon={editing ? createOutline : arrowUndoOutline} />
      <p>
        <b>{editing ? 'Редактирование сообщения' : 'Ответ на сообщение'}</b>
        <span>{localizedMessageText(varietyOf(message), message.plaintext, t)}</span>
      </p>
      <IconButton
        icon={close}
        label={editing ? 'Отменить редактирование' : 'Отменить ответ'}
        onPress={draft.closeBanner}
      />
    </div>
  )
}
