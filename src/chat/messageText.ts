import { previewText } from '../frame/workspace/index.ts'
import type { Translate } from '../i18n/index.ts'
import type { MessageKind } from '../messaging/index.ts'

/** A message as one line: texts by their words, files by their kind. */
export const localizedMessageText = (kind: MessageKind, text: string, t: Translate): string =>
  previewText({ lastMessageKind: kind, lastMessage: text }, t)
