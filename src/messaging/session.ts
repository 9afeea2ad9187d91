// Everything that runs while one person is signed in, joined. It is made anew for each account and ended whole,
// so nothing of one account can reach the next.
import type { SupabaseClient } from '@supabase/supabase-js'
import type { StoreApi } from 'zustand/vanilla'

import { createConversationList } from './backend/conversationList.ts'
import { createConversationWrites } from './backend/conversations.ts'
import { createMessageLoading } from './backend/messages.ts'
import { createMessageWrites } from './backend/messageWrites.ts'
import { loadEncryptedMessageReactions } from './backend/reactions.ts'
import { ready } from './crypto/index.ts'
import type { Environment } from './environment.ts'
import type { Foundation } from './foundation.ts'
import { createSends } from './store/changes/sends.ts'
import { createChats } from './store/chats.ts'
import { createHolds } from './store/holds.ts'
import { createIncoming } from './store/incoming.ts'
import { followMessages } from './store/list/realtime.ts'
import { createListRefresh } from './store/list/refresh.ts'
import { inBackground, type Matter } from './store/matter.ts'
import { watchKeyRepair } from './store/upkeep/keyRepair.ts'
import { createCurrentWindows } from './store/windows/current.ts'
import { createWindowMoves } from './store/windows/moves.ts'
import { createProbe } from './store/windows/probe.ts'
import { createMessageStates } from './store/windows/states.ts'
import type { MessengerState } from './types.ts'

export function createSession({
  environment,
  foundation,
  client,
  store,
  userId,
  matter,
}: {
  environment: Environment
  foundation: Foundation
  client: SupabaseClient
  store: StoreApi<MessengerState>
  userId: string
  matter: Matter
}) {
  const { appState, notices, now } = environment
  const { device, keys, caches } = foundation

  const cache = () => {
    const open = matter.current ? caches.activeLocalCache() : null
    return open?.userId === userId ? open : null
  }
  async function keyOf(conversationId: string) {
    const [key] = await Promise.all([keys.resolveConversationKey(conversationId, userId), ready()])
    return key
  }
  async function sendKey(conversationId: string) {
    const key = await keyOf(conversationId)
    if (!key) throw new Error('Ключ этого чата ещё не доставлен на устройство')
    return key
  }

  const avatarUrls = async () => new Map<string, string>()
  const chats = createChats({ store, matter })
  const holds = createHolds(now)
  const messages = createMessageLoading({ client, keyOf, cache, now })
  const conversations = createConversationList({ client, userId, keyOf, avatarUrls, now })
  const writes = createMessageWrites({ client, removeMedia: async () => {} })
  const conversationWrites = createConversationWrites({ client, userId, device, keys, avatarUrls })
  const states = createMessageStates({
    chats,
    holds,
    messages,
    loadReactions: (ids) => loadEncryptedMessageReactions(client, ids),
    userId,
  })
  const current = createCurrentWindows({ chats, holds, messages, states, cache, now })
  const moves = createWindowMoves({ chats, holds, messages, states, current, cache, now })
  const list = createListRefresh({
    chats,
    holds,
    matter,
    list: conversations,
    cache,
    retentionChanged: () => {},
    now,
  })
  const incoming = createIncoming({ chats, holds, messages, current, list, notices, cache, userId, now })
  const probe = createProbe({
    chats,
    messages,
    current,
    reconcileIncomingMessage: incoming.reconcileIncomingMessage,
  })
  const outbox = { enqueueMessages: async () => false } as never
  const sends = createSends({ chats, states, outbox, writes, sendKey, userId, now })
  const keyRepair = watchKeyRepair({ keys, userId, appState })
  const stopFollowing = followMessages({
    client,
    userId,
    chats,
    holds,
    matter,
    messages,
    incoming,
    current,
    states,
    list,
    keys,
    conversations,
    cache,
    appState,
    notices,
    keysMissing: keyRepair.keysMissing,
    recovered: () => {},
  })
  inBackground(list.refresh())

  return {
    actions: {
      refresh: list.refresh,
      sendText: sends.sendText,
      ensureConversationMessages: current.ensureConversationMessages,
      startDirect: async (personId: string) => {
        const made = await conversationWrites.createEncryptedDirect(personId)
        await list.refreshAfterChange()
        return made
      },
      ...moves,
      probe,
    },
    close() {
      stopFollowing()
      keyRepair.stop()
      list.stop()
    },
  }
}
