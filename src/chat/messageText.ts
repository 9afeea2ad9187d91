import type { Translate } from '../i18n/index.ts'
import type { MessageKind } from '../messaging/index.ts'
import { previewText } from '../people/chats/previewText.ts'

/** A message as one line: texts by their words, files by their kind. */
export const localizedMessageText = (kind: MessageKind, text: string, t: Translate): string =>
  previewText({ lastMessageKind: kind, lastMessage: text }, t)
