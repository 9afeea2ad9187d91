/*
 * Asks before the messages in `toDelete` are deleted. The sheet is open while that list has
 * entries; closing calls `keep`, confirming calls `deleteAsked`.
 */
import { useState } from 'react'

import { ConfirmSheet } from '../../ui/sheets/index.ts'
import { useChat, useSlice } from '../useChat.ts'

export function DeleteMessagesSheet() {
  const { operations } = useChat()
  const count = useSlice(operations, ({ toDelete }) => toDelete.length)
  // The words stay while the sheet slides away.
  const [shown, setShown] = useState(count)
  // Zero is not taken over: after three messages the count drops to 0, but the title still says 3.
  if (count && count !== shown) setShown(count)

  const texts =
    shown > 1
      ? {
          title: `Удалить ${shown} сообщений?`,
          message: 'Все выбранные сообщения будут удалены из чата и защищённого хранилища.',
          confirmLabel: `Удалить ${shown}`,
        }
      : {
          title: 'Удалить сообщение?',
          message: 'Оно будет удалено из чата и защищённого хранилища.',
          confirmLabel: 'Удалить сообщение',
        }
  return (
    <ConfirmSheet
      {...texts}
      visible={count > 0}
      onClose={operations.keep}
      onConfirm={() => void operations.deleteAsked()}
    />
  )
}
