// Whom one finds, and what people change about a chat and its members. Its code is loaded with the first of these.
import type { ConversationWrites } from '../../backend/conversations.ts'
import { createContactSearch } from '../search.ts'
import { createGroups } from './groups.ts'
import { createSettings } from './settings.ts'

type Needs = { writes: ConversationWrites } & Parameters<typeof createGroups>[0] &
  Parameters<typeof createSettings>[0]

export type ChatChanges = ReturnType<typeof createChatChanges>

export function createChatChanges(needs: Needs) {
  return {
    searchContacts: createContactSearch({ chats: needs.chats, search: needs.writes.searchProfiles }),
    ...createGroups(needs),
    ...createSettings(needs),
  }
}
