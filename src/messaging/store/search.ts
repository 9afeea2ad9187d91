import type { Profile } from '../types.ts'
import type { Chats } from './chats.ts'

/** Only the newest search reaches the screen, whichever answer comes last. */
export function createContactSearch({
  chats,
  search,
}: {
  chats: Chats
  search: (query: string) => Promise<Profile[]>
}) {
  let newest = 0
  return async function searchContacts(query: string) {
    const mine = ++newest
    const contacts = await search(query)
    if (mine === newest) chats.set({ contacts })
  }
}
