/*
 * Shows the forwarding store as a bottom sheet. Waiting messages make it visible, and choosing a
 * chat calls forwardTo, which sets the target and so locks the sheet's controls. Success empties
 * the messages, which hides the sheet; failure only clears the target, so another chat can be
 * chosen.
 */
import { arrowRedoOutline } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { localizedMessageText, varietyOf } from '../../../messaging/index.ts'
import { BottomSheet, SheetCancelButton, SheetHeading } from '../../../ui/sheets/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import { ChatTargets } from './ChatTargets.tsx'
import css from './ForwardMessageSheet.module.css'

/** Asks which chat to forward to. */
export function ForwardMessageSheet() {
  const { t } = useTranslation()
  const { forwarding } = useChat()
  const messages = useSlice(forwarding, (state) => state.messages)
  const target = useSlice(forwarding, (state) => state.target)
  // The words stay while the sheet slides away.
  const [shown, setShown] = useState(messages)
  // Setting state while rendering makes React render again at once, before the children. The
  // length check keeps the last messages when the store empties, and the identity check ends the
  // repetition once both are the same array.
  if (messages.length && messages !== shown) setShown(messages)

  const count = shown.length
  const [only] = shown
  const title = count > 1 ? `Переслать сообщения: ${count}` : 'Переслать сообщение'
  // Before anything has been forwarded the list is empty, so this is undefined and the heading
  // gets an empty string.
  const text =
    count > 1
      ? `${count} сообщений будут отправлены по порядку`
      : only && localizedMessageText(varietyOf(only), only.plaintext, t)
  return (
    <BottomSheet
      visible={messages.length > 0}
      label={title}
      busy={!!target}
      onClose={forwarding.close}
      dragHeading
      className={css.sheet}
    >
      <SheetHeading
        icon={arrowRedoOutline}
        title={title}
        text={text ?? ''}
        busy={!!target}
        onClose={forwarding.close}
      />
      <ChatTargets
        target={target}
        detailOf={({ type, memberCount }) => (type === 'group' ? `${memberCount} участников` : 'Личный чат')}
        onChoose={(id) => void forwarding.forwardTo(id)}
      />
      <SheetCancelButton disabled={!!target} onClose={forwarding.close} />
    </BottomSheet>
  )
}
