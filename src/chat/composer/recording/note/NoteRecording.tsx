import { lazy, Suspense } from 'react'

import { useChat, useSlice } from '../../../useChat.ts'

const VideoNoteRecorder = lazy(() => import('./VideoNoteRecorder.tsx'))

/** Stands above the composer from the moment the camera is asked to open. */
export function NoteRecording() {
  const { recording } = useChat()
  const isThere = useSlice(
    recording,
    ({ mode, phase }) => mode === 'video' && phase !== 'idle' && phase !== 'arming',
  )
  return (
    isThere && (
      <Suspense>
        <VideoNoteRecorder />
      </Suspense>
    )
  )
}
