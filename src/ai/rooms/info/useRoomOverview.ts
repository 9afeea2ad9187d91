import { useCallback, useEffect, useState } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AiRoomOverview } from '../../data/index.ts'

const BURST_MS = 80

/** What is known of a room, at once, and kept up to date for as long as the screen is to be seen. */
export function useRoomOverview(roomId: string) {
  const { platform } = useAi()
  const userId = useAuth().user?.id
  const [overview, setOverview] = useState(() => platform.peekRoomOverview(roomId, userId))
  const [failed, setFailed] = useState(false)

  useEffect(() => {
    let isOver = false
    let burst: ReturnType<typeof setTimeout> | undefined
    const show = (found: AiRoomOverview) => {
      if (!isOver) setOverview(found)
    }
    const load = (force: boolean) =>
      void platform.getRoomOverview(roomId, force).then(show, () => setFailed(true))
    const soon = () => {
      clearTimeout(burst)
      burst = setTimeout(() => load(true), BURST_MS)
    }
    load(false)
    const stops = [
      platform.subscribeToRoomAgentInstallations(roomId, soon),
      platform.subscribeToRoomBrain(roomId, soon),
      platform.subscribeToRoomProjects(roomId, soon),
      platform.subscribeToRoomSettings(roomId, soon),
    ]
    return () => {
      isOver = true
      clearTimeout(burst)
      stops.forEach((stop) => stop())
    }
  }, [platform, roomId])

  const reload = useCallback(
    () => platform.getRoomOverview(roomId, true).then(setOverview, () => {}),
    [platform, roomId],
  )
  return {
    overview,
    setOverview,
    reload,
    /** What is known stays; this is for when there is nothing. */
    isMissing: failed && !overview,
  }
}
