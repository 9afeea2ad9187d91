import { VideoNote as Note } from '../../../media/video/notes/VideoNote.tsx'
import { useChat, useSlice } from '../../useChat.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'
import css from './VideoNote.module.css'

export const videoNote: Body = {
  frameOf: () => 'bare',
  View: VideoNote,
  guess: () => 252,
  press: { atOnce: false, run: ({ id }, { notes }) => notes.press(id) },
}

function VideoNote({ message, voice: { t } }: BodyProps<FileMessage>) {
  const { notes, stills } = useChat()
  const still = useSlice(stills, () => stills.of(message))
  return (
    <span className={css.note}>
      <Note id={message.id} attachment={message.attachment} still={still} player={notes} t={t} />
    </span>
  )
}
