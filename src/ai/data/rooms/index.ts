/*
 * Gathers what can be done with rooms: settings, planning and three subscriptions. Settings also
 * draw on the project methods, planning only on the foundation and the agents.
 */
import type { Agents } from '../agents/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { ProjectData } from '../projects/index.ts'
import { createRoomSettings } from './settings.ts'
import { createRoomPlanning } from './setup.ts'

export type Rooms = ReturnType<typeof createRooms>

export function createRooms(foundation: AiDataFoundation, agents: Agents, projects: ProjectData) {
  const { watchRoom } = foundation
  // Fixes the table and, if given, the event, leaving a function of room and callback. Settings
  // are followed for updates only.
  const watching = (table: string, event?: 'UPDATE') => (roomId: string, changed: () => void) =>
    watchRoom(table, roomId, changed, event)
  return {
    ...createRoomSettings({ ...foundation, ...agents, ...projects }),
    ...createRoomPlanning({ ...foundation, ...agents }),
    subscribeToRoomAgentInstallations: watching('ai_room_agent_installations'),
    subscribeToRoomSettings: watching('ai_rooms', 'UPDATE'),
    subscribeToRoomProjects: watching('ai_project_rooms'),
  }
}
