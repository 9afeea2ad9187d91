/*
 * Works out the label stored with an attachment and the line that a reader sees, and compares both
 * with fixed words. The variety comes from the fields, so one carrier kind appears with and
 * without its marker.
 */
import { expect, test } from 'vitest'

import { i18n, loadLanguage } from '../../i18n/index.ts'
import type { Attachment } from '../types.ts'
import { attachmentLabel, localizedMessageText, varietyOf } from './index.ts'

const sticker = { version: 1, packId: 'cats', stickerId: 'cat-1', emoji: '😺', animated: false } as const

// The third row has a valid sticker record and a caption. The caption wins, so both texts call it
// a photo.
test.each<[Pick<Attachment, 'kind' | 'mimeType'> & Partial<Attachment>, stored: string, read: string]>([
  [{ kind: 'image', mimeType: 'image/png' }, 'Фото', 'Photo'],
  [{ kind: 'image', mimeType: 'image/webp', sticker }, 'Стикер 😺', 'Sticker 😺'],
  [{ kind: 'image', mimeType: 'image/webp', sticker, caption: 'Стикер' }, 'Фото', 'Photo'],
  [{ kind: 'video', mimeType: 'video/mp4' }, 'Видео', 'Video'],
  [{ kind: 'video', mimeType: 'video/mp4', videoNote: { version: 1 } }, 'Видеосообщение', 'Video message'],
  [{ kind: 'audio', mimeType: 'audio/webm' }, 'Голосовое сообщение', 'Voice message'],
  [{ kind: 'document', mimeType: 'application/pdf' }, 'Документ', 'Document'],
])('%o is stored as "%s" and read as "%s"', async (fields, stored, read) => {
  await loadLanguage('en')
  await i18n.changeLanguage('en')
  const attachment = { id: '1', ...fields }
  expect(attachmentLabel(attachment)).toBe(stored)
  // The reader's language is English while the label is Russian, so a line that hands back the
  // stored text fails here.
  expect(localizedMessageText(varietyOf({ attachment }), stored, i18n.t)).toBe(read)
})
