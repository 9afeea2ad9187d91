// Everything that runs while one person is signed in, joined. It is made anew for each account and ended whole,
// so nothing of one account can reach the next.
import type { StoreApi } from 'zustand/vanilla'

import { createAttachmentFiles } from './backend/attachmentFiles.ts'
import { createConversationList } from './backend/conversationList.ts'
import type { ConversationWrites } from './backend/conversations.ts'
import { createMessageLoading } from './backend/messages.ts'
import { loadEncryptedMessageReactions } from './backend/reactions.ts'
import { markEncryptedConversationRead } from './backend/readMarks.ts'
import { createKeyOfUnfinished } from './backend/unfinishedGroups.ts'
import { ready } from './crypto/index.ts'
import type { Environment } from './environment.ts'
import type { Foundation } from './foundation.ts'
import { i18n } from '../i18n/index.ts'
import type { AgentMessages } from './store/changes/agents.ts'
import { createAttachmentSends } from './store/changes/attachmentSends.ts'
import type { ChatChanges } from './store/changes/chats.ts'
import { createDeletes } from './store/changes/deletes.ts'
import { createEdits } from './store/changes/edits.ts'
import type { Forwards } from './store/changes/forwards.ts'
import { createLeaving } from './store/changes/leaving.ts'
import { createReactions } from './store/changes/reactions.ts'
import { createRetention } from './store/changes/retention.ts'
import { createRetries } from './store/changes/retries.ts'
import { createAttachmentSealing } from './store/changes/sealing.ts'
import { createSends } from './store/changes/sends.ts'
import { createChats } from './store/chats.ts'
import { createHold, createHolds } from './store/holds.ts'
import { createIncoming } from './store/incoming.ts'
import { followMessages } from './store/list/realtime.ts'
import { createListRefresh } from './store/list/refresh.ts'
import { inBackground, type Matter } from '../lib/work/matter.ts'
import { onUse } from '../lib/work/onUse.ts'
import { createMediaRestore } from './store/files/restore.ts'
import { createPurge } from './store/purge.ts'
import { createReadMarks } from './store/readMarks.ts'
import { startUpkeep } from './store/upkeep/index.ts'
import { createDeletionCheck } from './store/upkeep/deletions.ts'
import { finishChats } from './store/upkeep/unfinishedChats.ts'
import { createCurrentWindows } from './store/windows/current.ts'
import { createWindowMoves } from './store/windows/moves.ts'
import { createProbe } from './store/windows/probe.ts'
import { createDoubts } from './store/windows/doubts.ts'
import { createMessageStates } from './store/windows/states.ts'
import type { MessengerState } from './types.ts'

/** A broken message must not cost a request at each look. */
const COMPARE_KEYS_MS = 60_000

/** Counts on while somebody sets the clock. */
const steadyNow = () => performance.now()

export type Session = ReturnType<typeof createSession>

/** Everything that screens can ask of messaging. Failures are thrown: a sentence for people, or a snake-case code. */
export type MessengerActions = Session['actions']

export function createSession({
  environment,
  foundation,
  service,
  store,
  userId,
  matter,
  recovered,
}: {
  environment: Environment
  foundation: Foundation
  service: NonNullable<Foundation['service']>
  store: StoreApi<MessengerState>
  userId: string
  /** Holds while this person is signed in. */
  matter: Matter
  /**
   * Called last when the connection is back, after the session has started its own catching up.
   */
  recovered: () => void
}) {
  const { appState, notices, fetch } = environment
  const { clock, device, keys, caches, media, sealer, decrypted, downloadFile, progresses } = foundation
  const { client, writes, outbox, avatars } = service
  const { t } = i18n
  const { now } = clock

  // Asked anew at each use and never kept: it gives null once matter has ended or when the open
  // cache belongs to another account, so late work can't write into the wrong one.
  const cache = () => {
    const open = matter.current ? caches.activeLocalCache() : null
    return open?.userId === userId ? open : null
  }
  // Waits for the crypto code along with the key, so whoever gets a key can use it at once. The
  // key may be null; needed turns that into an error.
  async function keyOf(conversationId: string) {
    const [key] = await Promise.all([keys.resolveConversationKey(conversationId, userId), ready()])
    return key
  }
  /** Two people may start the same chat at once; the key that the service kept is the one that counts. */
  const compared = createHold(steadyNow)
  // The latest comparison for each chat, kept after it ends: calls during the hold wait for the
  // same promise instead of starting another.
  const comparing = new Map<string, Promise<unknown>>()
  // Gives a key other than the one that failed, or null when there is none. The two are compared
  // as objects, not byte by byte, so this relies on an unchanged key coming back as the same
  // array.
  async function betterKeyOf(conversationId: string, tried: Uint8Array) {
    if (!compared.has(conversationId)) {
      // Marked before the request starts and with no await in between, so two messages that fail
      // together cause one request.
      compared.add(conversationId, COMPARE_KEYS_MS)
      // A failure is treated like "nothing adopted": the current key is still looked at below, and
      // the next request waits for the hold to end.
      const work = keys.adoptConversationKeyCopy(conversationId, userId).catch(() => false)
      comparing.set(conversationId, work)
    }
    await comparing.get(conversationId) // more messages may arrive while the first one's key is looked for
    const key = await keyOf(conversationId)
    return key === tried ? null : key
  }
  const needed = (key: Uint8Array | null) => {
    if (!key) throw new Error('Ключ этого чата ещё не доставлен на устройство')
    return key
  }
  // New messages take their key from sendingKey, edits from the plain lookup below. Both throw
  // when there is no key, so nothing goes on to be encrypted without one.
  const sendKey = async (conversationId: string) => needed(await keys.sendingKey(conversationId, userId))
  /** A text that still waits may be changed before it is certain whose key its chat gets. */
  const editKey = async (conversationId: string) => needed(await keyOf(conversationId))

  // What is known, here and at the service
  const chats = createChats({ store, matter, now })
  // One set for the whole session, shared by windows, list, read marks, edits, deletes and upkeep.
  // A part with a set of its own wouldn't see what the others hold back.
  const holds = createHolds(steadyNow)
  const purge = createPurge({ caches, cache })
  const avatarUrls = avatars.resolveAvatarUrls
  const messages = createMessageLoading({ client, keyOf, betterKeyOf, cache })
  const conversations = createConversationList({
    client,
    userId,
    keyOf,
    keyOfUnfinished: createKeyOfUnfinished({ userId, keys }),
    avatarUrls,
    now,
    showsAiRooms: environment.showsAiRooms,
  })
  // Made once, on first need. The check and the assignment come after the import with no await
  // between them, so calls at the same time still get one object.
  let madeWrites: ConversationWrites | undefined
  const conversationWrites = async () => {
    const { createConversationWrites } = await import('./backend/conversations.ts')
    return (madeWrites ??= createConversationWrites({ client, userId, device, keys, avatarUrls }))
  }
  const files = createAttachmentFiles({ media, downloadFile, decrypted, sealer, fetch, cache })

  // Windows of messages
  const loadReactions = (ids: readonly string[]) => loadEncryptedMessageReactions(client, ids)
  const states = createMessageStates({ chats, messages, loadReactions, userId })
  // viewport comes from createWindowMoves further down, which itself needs doubts. The arrow
  // function breaks that circle, but it may only be called after that line has run; earlier it
  // throws.
  const doubts = createDoubts({ chats, holds, messages, states, viewport: () => viewport(), now })
  // Asks for this person's cache by id and may have to wait for it, whereas cache() only looks at
  // what is open right now.
  const cacheOpened = () => caches.getLocalCache(userId)
  const current = createCurrentWindows({ chats, holds, doubts, messages, states, cache, cacheOpened, now })
  // viewport is for the parts in here and is kept out of moves, because moves is spread into the
  // actions that screens get.
  const { viewport, ...moves } = createWindowMoves({
    chats,
    holds,
    doubts,
    messages,
    states,
    current,
    loadReactions,
    cache,
    now,
  })

  // The list, and what comes in
  const retain = createRetention({ chats, purge })
  const list = createListRefresh({
    chats,
    holds,
    matter,
    list: conversations,
    cache,
    // Without a time of change there is nothing to apply. Otherwise the purge runs in the
    // background, and the list doesn't wait for it.
    retentionChanged: ({ id, retentionMinutes, retentionChangedAt }) => {
      if (retentionChangedAt) inBackground(retain(id, retentionMinutes, retentionChangedAt))
    },
    autoDeletes: (conversationId) => inBackground(clock.adjust(client, conversationId)),
    now: steadyNow,
  })
  const incoming = createIncoming({ chats, holds, messages, current, list, notices, cache, userId, now })
  const { reconcileIncomingMessage } = incoming
  const probe = createProbe({ chats, messages, doubts, current, reconcileIncomingMessage })
  // With the client bound, the read marks pass only what concerns the chat.
  const markRead = markEncryptedConversationRead.bind(null, client)
  const readMarks = createReadMarks({ chats, holds, list, markRead, notices, userId })

  // What people do
  const sends = createSends({ chats, states, outbox, writes, sendKey, userId })
  // One sealing for people's attachments and those of agents; writes.discard lets it drop a stored
  // file that no message will use.
  const seal = createAttachmentSealing({ chats, files, discard: writes.discard })
  const attachments = createAttachmentSends({ sends, seal })
  // The names are listed because the module that holds these functions is loaded only when one of
  // them is first called. A function added in agents.ts has to be added here too, or the actions
  // lack it.
  const agents = onUse<AgentMessages>(
    { sendAgentText: true, updateAgentActivity: true, sendAgentAttachment: true, postAgentResult: true },
    async () => {
      const { createAgentMessages } = await import('./store/changes/agents.ts')
      return createAgentMessages({ chats, sends, seal, writes, current, sendKey, userId, now })
    },
  )
  const restore = createMediaRestore({ chats, holds, messages, files, progresses, keyOf, cache, now })
  // Gets editKey under the name sendKey: an edit of a waiting text must not depend on sendingKey.
  const edits = createEdits({ chats, holds, states, outbox, writes, sendKey: editKey, userId, now })
  const deletes = createDeletes({ chats, holds, outbox, writes, purge, userId })
  // Forwards go through the same senders as new messages, so what holds for showing, queueing and
  // failing holds for them as well.
  const forwards = onUse<Forwards>({ forwardMessages: true }, async () => {
    const { createForwards } = await import('./store/changes/forwards.ts')
    return createForwards({
      chats,
      matter,
      userId,
      restoreConversationAttachment: restore.restoreConversationAttachment,
      sendText: sends.sendText,
      sendAttachment: attachments.sendAttachment,
    })
  })
  const reactions = createReactions({ chats, states, writes, userId })
  const retries = createRetries({ chats, outbox, sends, cache })
  const chatChanges = onUse<ChatChanges>(
    {
      searchContacts: true,
      startDirect: true,
      createGroup: true,
      createAiRoom: true,
      addGroupMember: true,
      removeGroupMember: true,
      setGroupMemberRole: true,
      setGroupMemberAiPermissions: true,
      setRetention: true,
      setNotificationSound: true,
      renameGroup: true,
      updateGroupPhoto: true,
    },
    async () => {
      // This writes hides the outer one: here it changes conversations, outside it writes
      // messages. The code and the writes are loaded side by side.
      const [{ createChatChanges }, writes] = await Promise.all([
        import('./store/changes/chats.ts'),
        conversationWrites(),
      ])
      return createChatChanges({ chats, list, writes, avatars, retain, keyOf, t, now, userId })
    },
  )
  // Takes the function that loads the conversation writes, not the writes themselves, so signing
  // in doesn't load that code for a chat that may never be left.
  const leaving = createLeaving({
    chats,
    holds,
    current,
    outbox,
    writes: conversationWrites,
    messageWrites: writes,
    deletes,
    purge,
    userId,
  })

  // What runs by itself
  const running = {
    client,
    store,
    userId,
    matter,
    appState,
    notices,
    now,
    chats,
    holds,
    messages,
    conversations,
    states,
    current,
    viewport,
    incoming,
    list,
    outbox,
    keys,
    caches,
    cache,
    purge,
  }
  // Has to start before followMessages, which is given its keysMissing and calls its recovered.
  const upkeep = startUpkeep(running)
  const { keyValue } = environment
  const forgetDeleted = createDeletionCheck({ client, keyValue, chats, matter, cacheOpened, userId })
  // Passes the startDirect of chatChanges, so finishing a chat takes the same path as a person
  // starting one.
  const stopFinishing = finishChats({ chats, outbox, keyOf, startDirect: chatChanges.startDirect, userId })
  const stopFollowing = followMessages({
    ...running,
    keysMissing: upkeep.keysMissing,
    // After a gap in the connection. Upkeep is told first; then the check for deletions and the
    // outbox run in the background, and neither waits for the other or holds up the caller's
    // recovered.
    recovered() {
      upkeep.recovered()
      inBackground(forgetDeleted())
      inBackground(outbox.flushOutbox(true))
      recovered()
    },
  })
  // Others can hand keys only to a device that they can see.
  inBackground(device.ensureDeviceRegistered(userId))

  // The groups are spread into one flat object, so a name used by two of them would silently go to
  // the later one. Names must stay unique across all groups.
  return {
    actions: {
      refresh: list.refresh,
      ensureConversationMessages: current.ensureConversationMessages,
      refreshConversationMessages: current.refreshConversationMessages,
      probeConversationMessages: probe,
      reconcileIncomingMessage,
      ...moves,
      ...readMarks,
      sendText: sends.sendText,
      ...attachments,
      ...agents,
      ...restore,
      ...retries,
      ...edits,
      deleteMessages: deletes.deleteMessages,
      ...forwards,
      ...reactions,
      ...chatChanges,
      ...leaving,
    },
    // Stops live messages first, so that none arrives for parts that are already stopped. It
    // doesn't end matter, which belongs to the caller and is what makes cache() give null.
    close() {
      stopFollowing()
      stopFinishing()
      upkeep.stop()
      list.stop()
    },
  }
}
