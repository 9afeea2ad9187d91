/*
 * Switches between the keyboard and the panel of emoji and stickers. Its icon and label name what
 * a press will bring, not what is open now. Preventing the pointer's default keeps the focus in
 * the field, and toggle asks for it again.
 */
import { happyOutline } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { IconButton } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import { keyboardOutline } from './keyboardOutline.ts'

export function ExpressionKey({ className }: { className: string | undefined }) {
  const { t } = useTranslation()
  const { expression } = useChat()
  const isOpen = useSlice(expression, (state) => state.isOpen)
  return (
    <IconButton
      icon={isOpen ? keyboardOutline : happyOutline}
      label={t(isOpen ? 'chat.openKeyboard' : 'chat.openEmoji')}
      className={className}
      aria-expanded={isOpen}
      onPointerDown={(event) => event.preventDefault()}
      onPress={expression.toggle}
    />
  )
}
