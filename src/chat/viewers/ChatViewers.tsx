import { lazy, Suspense } from 'react'

import { useChat, useSlice } from '../useChat.ts'

const Viewer = lazy(() => import('./Viewer.tsx'))

/** Whatever is looked at over the whole window; its code comes with the first look. */
export function ChatViewers() {
  const { viewers } = useChat()
  const viewed = useSlice(viewers, (state) => state.viewed)
  return (
    viewed && (
      <Suspense>
        <Viewer viewed={viewed} />
      </Suspense>
    )
  )
}
