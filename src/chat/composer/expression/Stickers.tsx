/*
 * Feeds the sticker panel with the stickers recently used in this chat, worked out from its
 * messages. Sending is disabled while another sticker is on its way, a message is being edited or
 * files are being picked.
 */
import { useMemo, useState } from 'react'

import { StickerPanel } from '../../../media/stickers/index.ts'
import { useMessengerState } from '../../../messaging/index.ts'
import { usePicturesMove } from '../../media/usePicturesMove.ts'
import { useChat, useSlice } from '../../useChat.ts'

export function Stickers({ category }: { category: 'plain' | 'text' }) {
  const { conversationId, stickers, draft, attaching } = useChat()
  const messages = useMessengerState((state) => state.messages[conversationId])
  const recent = useMemo(() => stickers.recentOf(messages ?? []), [stickers, messages])
  // Whoever presses twice sends the same one twice: while the panel stands, new ones come after those that are there.
  const [first] = useState(recent)
  // The Set keeps the first place of each id: with b, a at the start and c, b, a now, the panel
  // shows b, a, c, and nothing moves under the finger.
  const recentIds = useMemo(() => [...new Set([...first, ...recent.toReversed()])], [first, recent])
  const sendingId = useSlice(stickers, (state) => state.sendingId)
  const editing = useSlice(draft, (state) => !!state.editing)
  const attachingFiles = useSlice(attaching, ({ busy }) => busy)
  return (
    <StickerPanel
      category={category}
      recentIds={recentIds}
      sendingId={sendingId}
      disabled={!!sendingId || editing || attachingFiles}
      mayMove={usePicturesMove()}
      onSend={stickers.send}
    />
  )
}
