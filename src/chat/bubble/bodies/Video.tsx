/*
 * Draws a video message as a button around a film and opens the viewer on a press. The frame's
 * size comes from `pictures`; `films` tells whether this film is active, `playing` whether videos
 * may play, and `stills` both supplies the still image and keeps a new one that the film hands
 * back.
 */
import { lazy, Suspense } from 'react'

import { useChat, useSlice } from '../../useChat.ts'
import { frameStyle, guessedHeight } from '../sizes.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './Video.module.css'

/**
 * Loaded when the first video is drawn. Suspense shows nothing meanwhile, but the button around it
 * already has its size.
 */
const Film = lazy(() => import('../../../media/video/Film.tsx'))

export const video: Body = {
  frameOf: () => 'picture',
  View: Video,
  guess: (message, { pictures }) => guessedHeight(pictures.frameOf(message)),
  press: { atOnce: true, run: ({ id }, { viewers }) => viewers.open({ kind: 'video', messageId: id }) },
}

function Video({ message }: BodyProps<FileMessage>) {
  const { id, forwardedFrom, attachment } = message
  const { pictures, films, playing, stills } = useChat()
  const isActive = useSlice(films, ({ moving }) => moving.has(id))
  // Separate from `isActive`: a film can be active and paused at the same time.
  const mayPlay = useSlice(playing, ({ videos }) => videos)
  const still = useSlice(stills, () => stills.of(message))
  return (
    <button
      type="button"
      tabIndex={-1}
      className={css.frame}
      style={frameStyle(pictures.frameOf(message))}
      aria-label="Открыть видео"
    >
      <Suspense>
        <Film
          uri={attachment.localUri}
          still={still}
          onStill={(image) => stills.keep(message, image)}
          isActive={isActive}
          isPaused={!mayPlay}
          audible={!!attachment.hasAudio || !!attachment.soundtrack}
          durationMs={attachment.durationMs}
          isForwarded={!!forwardedFrom}
        />
      </Suspense>
    </button>
  )
}
