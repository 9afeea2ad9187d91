import type { ReactNode } from 'react'

import type { Voice } from '../../../i18n/index.ts'
import type { Attachment, Message } from '../../../messaging/index.ts'
import type { AlbumItem } from '../../timeline/rows/albums.ts'
import type { ChatView } from '../../view.ts'

/**
 * What a body stands in:
 * - `bubble`: the bubble's colour, with time and reactions behind the body;
 * - `bare`: nothing; the time lies on the wallpaper below;
 * - `picture`: nothing; time, reactions and the forwarded line lie on the body itself, and a caption joins it from
 *   below. Such a body has its final width and height from the first draw.
 */
export type Frame = 'bubble' | 'bare' | 'picture'

export type FileMessage = Message & { attachment: Attachment }

export type BodyProps<Shown extends Message = Message> = {
  message: Shown
  voice: Voice
  own: boolean
  /** Photos sent together, in their order; `message` is the newest of them. */
  album?: readonly AlbumItem[] | undefined
  /** Which of them are being chosen; undefined while nothing is. */
  chosen?: ReadonlySet<string> | undefined
}

export type Press = {
  /** Nobody waits here for a second press, which would mean 👍. */
  atOnce: boolean
  run(message: Message, chat: ChatView): void
}

/**
 * What is different in the bubbles of each kind of message. Whatever else a body needs of the open chat, it finds in
 * `useChat()`. These are methods, so that the body of a file can ask for a message that has one.
 */
export type Body = {
  frameOf(message: Message): Frame
  View(props: BodyProps): ReactNode
  /** How high it will be, for rows that were never drawn. Undefined: as high as a line or two of text. */
  guess?(message: Message, chat: ChatView): number | undefined
  /** What a press does. Without it, the menu opens. */
  press?: Press
}
