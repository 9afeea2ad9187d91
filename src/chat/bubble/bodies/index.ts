/*
 * Maps each message variety to the body that MessageBubble asks for frame and view. The `Record`
 * type makes a missing variety a type error.
 */
import type { MessageVariety } from '../../../messaging/index.ts'
import type { Body } from './body.ts'
import { document } from './Document.tsx'
import { image } from './Image.tsx'
import { sticker } from './Sticker.tsx'
import { text } from './Text.tsx'
import { video } from './Video.tsx'
import { videoNote } from './VideoNote.tsx'
import { audio } from './Voice.tsx'

export const bodies: Record<MessageVariety, Body> = {
  text,
  image,
  sticker,
  video,
  videoNote,
  audio,
  document,
}
