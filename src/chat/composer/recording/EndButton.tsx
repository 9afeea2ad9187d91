import { checkmark, send } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import css from '../Composer.module.css'
import { hasContent } from '../draft.ts'

/** Sends what the composer holds. */
export function EndButton() {
  const { t } = useTranslation()
  const { draft, submit } = useChat()
  const ready = useSlice(draft, hasContent)
  const editing = useSlice(draft, (state) => !!state.editing)
  return (
    <HapticPressable
      className={css.send}
      disabled={!ready}
      aria-label={t(editing ? 'common.save' : 'chat.send')}
      onPointerDown={(event) => event.preventDefault()} // the field keeps the focus
      onPress={() => void submit()}
    >
      <Icon icon={editing ? checkmark : send} />
    </HapticPressable>
  )
}
