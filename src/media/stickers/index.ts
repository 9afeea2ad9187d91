import { lazy } from 'react'

import type { Attachment } from '../../messaging/index.ts'

export { ChatSticker } from './ChatSticker.tsx'
export { stickerFrame } from './frame.ts'

// The catalogue knows hundreds of stickers: it comes with the picker, and not with the chats that show some.

export const StickerPanel = lazy(() => import('./picker/StickerPanel.tsx'))

export async function prepareStickerAttachment(stickerId: string): Promise<Attachment> {
  const { attachmentOf } = await import('./sending.ts')
  return attachmentOf(stickerId)
}
