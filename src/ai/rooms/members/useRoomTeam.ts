import { useEffect, useReducer, useState } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  type AiPlatformRepository,
  type AiRoomOverview,
  DEFAULT_VIDEO_GENERATOR_ID,
  type ModelStrategy,
} from '../../data/index.ts'

type Team = Pick<AiRoomOverview, 'installed' | 'project' | 'videoGeneratorId'> & { strategy?: ModelStrategy }

const UNKNOWN: Team = { installed: [], videoGeneratorId: DEFAULT_VIDEO_GENERATOR_ID }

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
  const [team, setTeam] = useState<Team | undefined>(() => platform.peekRoomOverview(roomId, userId))
  const [failed, setFailed] = useState(false)
  const [turn, again] = useReducer((turns: number) => turns + 1, 0)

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
          setFailed(false)
        },
        () => setFailed(true), // what is shown stays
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
  }, [platform, roomId, turn])

  return {
    team: team ?? UNKNOWN,
    /** Still being read for the first time; once that failed, `again` is another try. */
    isExpected: !team && !failed,
    again: !team && failed ? again : undefined,
    change: (changed: Partial<Team>) => setTeam((known) => ({ ...(known ?? UNKNOWN), ...changed })),
  }
}
