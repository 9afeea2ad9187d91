import { lazy, Suspense, use } from 'react'

import { useChat, useSlice } from '../../useChat.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './VideoNote.module.css'

const Note = lazy(() => import('../../../media/video/notes/VideoNote.tsx'))

export const videoNote: Body = {
  frameOf: () => 'bare',
  View: (props: BodyProps<FileMessage>) => (
    <span className={css.place}>
      <Suspense>
        <Round {...props} />
      </Suspense>
    </span>
  ),
  guess: () => 252,
  press: { atOnce: false, run: ({ id }, { notes }) => void notes().then((player) => player.press(id)) },
}

function Round({ message, voice: { t } }: BodyProps<FileMessage>) {
  const { notes, stills } = useChat()
  const player = use(notes())
  const still = useSlice(stills, () => stills.of(message))
  return <Note id={message.id} attachment={message.attachment} still={still} player={player} t={t} />
}
