/*
 * Puts the composer together: recording bar, banner and staged files come before the line with the
 * text field and its keys, and the end button follows outside the field. The message field, the
 * attach key and the banner take no props but read the open chat for themselves.
 */
import { arrowUndoOutline, close, createOutline } from 'ionicons/icons'

import { useTranslation } from '../../i18n/index.ts'
import { localizedMessageText, varietyOf } from '../../messaging/index.ts'
import { Icon, IconButton } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'
import { useChat, useSlice } from '../useChat.ts'
import { AttachKey } from './attach/AttachKey.tsx'
import css from './Composer.module.css'
import { MessageField } from './MessageField.tsx'
import { ExpressionKey } from './expression/ExpressionKey.tsx'
import { EndButton } from './recording/EndButton.tsx'

/**
 * A dynamic import lets the bundler keep this code out of the composer's own chunk.
 */
const StagedFiles = later(async () => (await import('./attach/StagedFiles.tsx')).StagedFiles)
const VoiceRecordingBar = later(
  async () => (await import('./recording/VoiceRecordingBar.tsx')).VoiceRecordingBar,
)

export function Composer() {
  return (
    <div className={css.composer}>
      <div className={css.field}>
        <VoiceRecordingBar />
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

/** Names the message that is being answered or changed. */
function Banner() {
  const { t } = useTranslation()
  const { draft } = useChat()
  // Two narrow slices: typing changes neither of them, so the banner need not be drawn anew at
  // each key.
  const editing = useSlice(draft, (state) => state.editing)
  const replyTo = useSlice(draft, (state) => state.replyTo)
  // Editing goes before a reply if the draft has both; the icon, title and label below ask for
  // editing first too, and must keep to this order.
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
