/*
 * Renders a localized line in bold that says what was sent, then the caption.
 */
import { localizedMessageText, varietyOf } from '../../../messaging/index.ts'
import { linkify } from '../text/linkify.tsx'
import type { BodyProps, FileMessage } from './body.ts'
import css from './FileName.module.css'

/** Names what was sent, and shows its caption. */
export function FileName({ message, voice: { t } }: BodyProps<FileMessage>) {
  // Trimmed first, so that a blank caption doesn't leave an empty line behind the name.
  const caption = message.attachment.caption?.trim()
  return (
    <>
      <b className={css.name}>{localizedMessageText(varietyOf(message), message.plaintext, t)}</b>
      {caption && linkify(`\n${caption}`)}
    </>
  )
}
