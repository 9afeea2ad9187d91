/*
 * Draws the key that opens the attach sheet. A spinner takes its place while attaching is busy, so
 * it can't be pressed again meanwhile.
 */
import { attachOutline } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { IconButton, Spinner } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import css from '../Composer.module.css'

export function AttachKey() {
  const { t } = useTranslation()
  const { attaching, draft } = useChat()
  const busy = useSlice(attaching, (state) => state.busy)
  // As a yes or no, this changes when editing begins or ends, not with the edited message itself.
  const editing = useSlice(draft, (state) => !!state.editing)
  return busy ? (
    <span className={css.key}>
      <Spinner />
    </span>
  ) : (
    <IconButton
      icon={attachOutline}
      label={t('chat.attach')}
      className={css.key}
      disabled={editing}
      onPress={attaching.openSheet}
    />
  )
}
