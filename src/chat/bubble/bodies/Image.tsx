/*
 * Defines how a photo message is framed, sized and opened. The guessed height and the drawn frame
 * both start from `pictures.frameOf`, so they have to keep using the same source.
 */
import type { ChatView } from '../../view.ts'
import css from '../MessageImage.module.css'
import { MessageImage } from '../MessageImage.tsx'
import { frameStyle, guessedHeight } from '../sizes.ts'
import { useChat } from '../../useChat.ts'
import type { Body, BodyProps } from './body.ts'

export const image: Body = {
  frameOf: () => 'picture',
  View: Photo,
  guess: (message, { pictures }) => guessedHeight(pictures.frameOf(message)),
  press: { atOnce: true, run: openPhoto },
}

function Photo({ message }: BodyProps) {
  const { pictures } = useChat()
  return (
    <span className={css.frame} style={frameStyle(pictures.frameOf(message))}>
      <MessageImage message={message} />
    </span>
  )
}

/** With the others of its album, never with all photos of the chat. */
function openPhoto(
  { id, attachment, unavailableAlbumIds = [] }: BodyProps['message'],
  { viewers }: ChatView,
) {
  const album = attachment?.album?.items.map(({ messageId }) => messageId) ?? []
  // Leaves out photos of the album known to be unavailable, but keeps the pressed one even if it
  // is listed among them.
  const ids = album.filter((other) => other === id || !unavailableAlbumIds.includes(other))
  const index = ids.indexOf(id)
  // Without an album that contains this id, the photo opens alone. With a, b and c, of which b is
  // unavailable, a press on c opens a and c at index 1.
  viewers.open(index < 0 ? { kind: 'photos', ids: [id], index: 0 } : { kind: 'photos', ids, index })
}
