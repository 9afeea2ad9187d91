import { useEffect, useState, type ComponentType } from 'react'

import type { Shown } from '../../media/viewer/MediaViewerShell.tsx'
import { useChat, useSlice } from '../useChat.ts'
import type { Viewed } from './viewers.ts'

type AnyViewer = ComponentType<Shown & { viewed: Viewed }>

/** Its code comes with the first look. Whoever waited for it by `lazy` would see nothing for a third of a second. */
let loaded: AnyViewer | undefined
async function load() {
  const { Viewer } = await import('./Viewer.tsx')
  loaded = Viewer
}

/** Whatever is looked at over the whole window. */
export function ChatViewers() {
  const { viewers } = useChat()
  const viewed = useSlice(viewers, (state) => state.viewed)
  const [, drawAgain] = useState<unknown>()
  /** It is still drawn while it fades out. */
  const [{ last, turn }, setLast] = useState<{ last: Viewed | null; turn: number }>({ last: null, turn: 0 })
  if (viewed && viewed !== last) setLast({ last: viewed, turn: turn + 1 })

  useEffect(() => {
    if (viewed && !loaded) void load().then(() => drawAgain({}), viewers.close)
  }, [viewed, viewers])
  // Who leaves the chat leaves its viewer, too.
  useEffect(() => viewers.close, [viewers])

  const Viewer = loaded
  if (!last || !Viewer) return null
  const gone = () => setLast({ last: null, turn })
  return <Viewer key={turn} viewed={last} visible={!!viewed} onClose={viewers.close} onGone={gone} />
}
