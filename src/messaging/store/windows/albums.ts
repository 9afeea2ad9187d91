// Completes albums of which some photos are missing in the window: loads them, or learns that they are gone.
import type { StoreApi } from 'zustand/vanilla'

import { inBackground } from '../../../lib/work/matter.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import { withoutMembers } from '../../payloads/index.ts'
import type { Message, MessengerState } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'

const SETTLED_MS = 50
/**
 * Batches are loaded one after another: 20 missing photos make requests for 8, 8 and 4.
 */
const BATCH = 8
const REMEMBERED = 2000

export function repairAlbums({
  store,
  chats,
  holds,
  messages,
  found,
}: {
  store: StoreApi<MessengerState>
  chats: Chats
  holds: Holds
  messages: Pick<MessageLoading, 'loadEncryptedImageMessages'>
  found: (message: Message) => void
}): () => void {
  // Ids that were asked for, whether or not they were found, so that the same gap isn't asked
  // about at each change.
  const asked = new Set<string>()
  // A changed window is a new object, so one seen before needs no second look. Held weakly, it can
  // still leave memory.
  const checked = new WeakSet<readonly Message[]>()
  let timer: ReturnType<typeof setTimeout> | undefined

  // Each photo of an album names all its members, so the same id turns up many times; the set
  // keeps it once.
  function missingIn(window: readonly Message[]): string[] {
    const shown = new Set(window.map(({ id }) => id))
    const missing = new Set<string>()
    for (const { attachment, unavailableAlbumIds } of window) {
      for (const { messageId: id } of attachment?.album?.items ?? []) {
        const isKnown = shown.has(id) || asked.has(id) || holds.deleted.has(id)
        if (!isKnown && !unavailableAlbumIds?.includes(id)) missing.add(id)
      }
    }
    return [...missing]
  }

  async function complete(conversationId: string, ids: readonly string[]) {
    const matter = chats.matterOf(conversationId)
    for (const id of ids) asked.add(id)
    // A set gives its oldest entries first. With 2003 ids the first three go, then the size is
    // 2000 and the rest stay.
    for (const id of asked) if (asked.size > REMEMBERED) asked.delete(id)
    for (let start = 0; start < ids.length; start += BATCH) {
      const batch = ids.slice(start, start + BATCH)
      let loaded: Message[]
      try {
        loaded = await matter.still(messages.loadEncryptedImageMessages(conversationId, batch))
      } catch {
        // This batch and those after it may be asked for again, once the chat has a new window;
        // the batches before it are settled.
        for (const id of ids.slice(start)) asked.delete(id)
        return
      }
      const window = chats.window(conversationId)
      // Only a photo that shares sender and album with a message in the window is handed on;
      // merely being named isn't enough.
      for (const photo of loaded) if (window.some((message) => isSameAlbum(photo, message))) found(photo)
      // An album may name whatever its sender likes: what isn't part of it is missing there, and untouched elsewhere.
      const missingFrom = (message: Message) =>
        batch.filter((id) => !loaded.some((photo) => photo.id === id && isSameAlbum(photo, message)))
      // The window is read again, since found may just have added photos to it.
      chats.setWindow(
        conversationId,
        chats.window(conversationId).map((message) => withoutMembers(message, new Set(missingFrom(message)))),
      )
    }
  }

  function lookForGaps() {
    timer = undefined
    for (const [conversationId, window] of Object.entries(chats.get().messages)) {
      if (checked.has(window)) continue
      checked.add(window)
      const missing = missingIn(window)
      if (missing.length) inBackground(complete(conversationId, missing))
    }
  }

  const stopListening = store.subscribe((state, before) => {
    // Later changes don't restart the timer, so even a busy chat is looked at 50 ms after the
    // first of them.
    if (state.messages !== before.messages) timer ??= setTimeout(lookForGaps, SETTLED_MS)
  })
  return () => {
    stopListening()
    clearTimeout(timer)
  }
}

/**
 * The album id alone proves nothing, as a sender can put any id there: Eve's "holiday" isn't
 * Anna's. Messages without an album never match.
 */
const isSameAlbum = (a: Message, b: Message) =>
  !!a.attachment?.album && a.senderId === b.senderId && a.attachment.album.id === b.attachment?.album?.id
