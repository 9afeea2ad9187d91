/*
 * Describes a file message: a bubble around the file card and its caption, a guessed height, and a
 * press that goes to `documents`.
 */
import { ChatFileCard } from '../../../media/documents/ChatFileCard.tsx'
import { linkify } from '../text/linkify.tsx'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './Document.module.css'

export const document: Body = {
  frameOf: () => 'bubble',
  View: File,
  guess: () => 72,
  press: { atOnce: true, run: (message, { documents }) => void documents.press(message) },
}

function File({ message }: BodyProps<FileMessage>) {
  // A blank caption counts as none, and the card then gets the class and mark of one that stands
  // alone.
  const caption = message.attachment.caption?.trim()
  return (
    <>
      <span className={caption ? undefined : css.alone} data-card={caption ? undefined : 'file'}>
        <ChatFileCard message={message} />
      </span>
      {caption && linkify(caption)}
    </>
  )
}
