import type { InstallationTarget } from '../../data/index.ts'

export type Target = { type: InstallationTarget['targetType']; id: string; name: string }

export const isSame = (a: Pick<Target, 'type' | 'id'> | undefined, b: Pick<Target, 'type' | 'id'>) =>
  a?.type === b.type && a.id === b.id

type Offer = {
  rooms: readonly Target[]
  projects: readonly Target[]
  /** Where somebody came from. */
  from: { roomId: string | undefined; projectId: string | undefined }
  chosen: Pick<Target, 'type' | 'id'> | undefined
}

/** Who came from a room or a project that takes the agent gets no other choice. */
export function offer({ rooms, projects, from, chosen }: Offer) {
  const fixed = rooms.find(({ id }) => id === from.roomId) ?? projects.find(({ id }) => id === from.projectId)
  const targets = fixed ? [fixed] : [...projects, ...rooms]
  const target = fixed ?? targets.find((each) => isSame(chosen, each)) ?? rooms.at(0) ?? projects.at(0)
  return { fixed, targets, target }
}
