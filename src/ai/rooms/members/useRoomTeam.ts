import { useEffect, useState } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  type AiPlatformRepository,
  type AiRoomOverview,
  DEFAULT_VIDEO_GENERATOR_ID,
  type ModelStrategy,
} from '../../data/index.ts'

type Team = Pick<AiRoomOverview, 'installed' | 'project' | 'videoGeneratorId'> & { strategy?: ModelStrategy }

async function loadTeam(platform: AiPlatformRepository, roomId: string): Promise<Team> {
  const [overview, strategy] = await Promise.all([
    platform.getRoomOverview(roomId, true),
    platform.getRoomBrainModelStrategy(roomId),
  ])
  return { ...overview, strategy }
}

/** Who works in a room and by what models, as it changes. */
export function useRoomTeam(roomId: string) {
  const { platform } = useAi()
  const userId = useAuth().user?.id
  // Whoever comes from the room's own screen has seen most of it there.
  const [team, setTeam] = useState<Team>(
    () =>
      platform.peekRoomOverview(roomId, userId) ?? {
        installed: [],
        videoGeneratorId: DEFAULT_VIDEO_GENERATOR_ID,
      },
  )

  useEffect(() => {
    let shown = 0
    let asked = 0
    const load = () => {
      const mine = ++asked
      loadTeam(platform, roomId).then(
        (found) => {
          if (mine < shown) return // a later question was answered first
          shown = mine
          setTeam(found)
        },
        () => {}, // what is shown stays
      )
    }
    load()
    const stops = [
      platform.subscribeToRoomAgentInstallations(roomId, load),
      platform.subscribeToRoomBrain(roomId, load),
      platform.subscribeToRoomProjects(roomId, load),
      platform.subscribeToRoomSettings(roomId, load),
    ]
    return () => {
      shown = Infinity
      stops.forEach((stop) => stop())
    }
  }, [platform, roomId])

  return { team, change: (changed: Partial<Team>) => setTeam((known) => ({ ...known, ...changed })) }
}
