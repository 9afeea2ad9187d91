/*
 * Joins listings and installations into one set of operations on the market.
 */
import type { Agents } from '../agents/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import { createInstallations } from './installations.ts'
import { createListings } from './listings.ts'

export type Market = ReturnType<typeof createMarket>

export function createMarket(
  foundation: AiDataFoundation,
  agents: Agents,
  rooms: { setRoomVideoGeneratorId: (roomId: string, id: string) => Promise<void> },
) {
  const listings = createListings({ ...foundation, ...agents })
  // The listings come first because the installations are built on them; both share the same
  // foundation and agents.
  return { ...listings, ...createInstallations({ ...foundation, ...agents, ...listings, ...rooms }) }
}
