import type { Translate } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'

const STICKER = 'Стикер'

/** The last message of a chat as one line: files are named by their kind. */
export function previewText(
  { lastMessageKind, lastMessage }: Pick<Conversation, 'lastMessageKind' | 'lastMessage'>,
  t: Translate,
): string {
  switch (lastMessageKind) {
    case 'image':
      return lastMessage.startsWith(STICKER)
        ? t('stickers.message') + lastMessage.slice(STICKER.length)
        : t('messageKinds.photo')
    case 'audio':
      return t('messageKinds.voice')
    case 'video':
      return t(lastMessage === 'Видеосообщение' ? 'videoNote.message' : 'messageKinds.video')
    case 'document':
      return t('documents.title')
    default:
      return lastMessage
  }
}
