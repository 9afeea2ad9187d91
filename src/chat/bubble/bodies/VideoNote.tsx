/*
 * Shows a video note without a bubble, its caption below. Component and player are both loaded on
 * demand, and `Round` suspends until they are there. The Suspense encloses `Round` alone, so the
 * caption is visible meanwhile.
 */
import { lazy, Suspense, use } from 'react'

import { useChat, useSlice } from '../../useChat.ts'
import { linkify } from '../text/linkify.tsx'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './VideoNote.module.css'

const Note = lazy(() => import('../../../media/video/notes/VideoNote.tsx'))

/**
 * The press isn't carried out at once, as a second one would be a reaction. The player is awaited
 * first, then told the id.
 */
export const videoNote: Body = {
  frameOf: () => 'bare',
  View: VideoNote,
  guess: () => 252,
  press: { atOnce: false, run: ({ id }, { notes }) => void notes().then((player) => player.press(id)) },
}

function VideoNote(props: BodyProps<FileMessage>) {
  const caption = props.message.attachment.caption?.trim()
  return (
    <>
      <span className={css.place}>
        <Suspense>
          <Round {...props} />
        </Suspense>
      </span>
      {caption && <span className={css.caption}>{linkify(caption)}</span>}
    </>
  )
}

function Round({ message, voice: { t } }: BodyProps<FileMessage>) {
  const { notes, stills } = useChat()
  // `use` needs the same promise on each draw; a new one each time would suspend again.
  const player = use(notes())
  const still = useSlice(stills, () => stills.of(message))
  return <Note id={message.id} attachment={message.attachment} still={still} player={player} t={t} />
}
