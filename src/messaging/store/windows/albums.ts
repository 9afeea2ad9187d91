// Completes albums of which some photos are missing in the window: loads them, or learns that they are gone.
import type { StoreApi } from 'zustand/vanilla'

import type { MessageLoading } from '../../backend/messages.ts'
import { removeAlbumMembers } from '../../payloads/index.ts'
import type { Message, MessengerState } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import { inBackground } from '../matter.ts'
import type { Purge } from '../purge.ts'

const SETTLED_MS = 50
const BATCH = 8
const REMEMBERED = 2000
const GONE_MS = 60_000

export function repairAlbums({
  store,
  chats,
  holds,
  messages,
  purge,
  found,
}: {
  store: StoreApi<MessengerState>
  chats: Chats
  holds: Holds
  messages: MessageLoading
  purge: Purge
  found: (message: Message) => void
}): () => void {
  const asked = new Set<string>()
  const checked = new WeakSet<readonly Message[]>()
  let timer: ReturnType<typeof setTimeout> | undefined

  function missingIn(window: readonly Message[]): Map<string, Message> {
    const shown = new Set(window.map(({ id }) => id))
    const missing = new Map<string, Message>()
    for (const message of window) {
      for (const { messageId } of message.attachment?.album?.items ?? []) {
        const isKnown = shown.has(messageId) || asked.has(messageId) || holds.deleted.has(messageId)
        if (!isKnown && !message.unavailableAlbumIds?.includes(messageId)) missing.set(messageId, message)
      }
    }
    return missing
  }

  async function complete(conversationId: string, missing: Map<string, Message>) {
    const matter = chats.matterOf(conversationId)
    const ids = [...missing.keys()]
    for (const id of ids) asked.add(id)
    for (const id of asked) if (asked.size > REMEMBERED) asked.delete(id)
    for (let start = 0; start < ids.length; start += BATCH) {
      const batch = ids.slice(start, start + BATCH)
      let loaded: Message[]
      try {
        loaded = await matter.still(messages.loadEncryptedImageMessages(conversationId, batch))
      } catch {
        for (const id of ids.slice(start)) asked.delete(id)
        return
      }
      const members = loaded.filter((message) => {
        const album = missing.get(message.id)
        return (
          album?.senderId === message.senderId &&
          album.attachment?.album?.id === message.attachment?.album?.id
        )
      })
      members.forEach(found)
      const gone = new Set(batch.filter((id) => !members.some((member) => member.id === id)))
      if (!gone.size) continue
      for (const id of gone) holds.deleted.add(id, GONE_MS)
      chats.setWindow(conversationId, removeAlbumMembers(chats.window(conversationId), gone))
      await purge(async (cache) => {
        for (const id of gone) await cache.removeMessage(id)
      })
    }
  }

  function lookForGaps() {
    for (const [conversationId, window] of Object.entries(chats.get().messages)) {
      if (checked.has(window)) continue
      checked.add(window)
      const missing = missingIn(window)
      if (missing.size) inBackground(complete(conversationId, missing))
    }
  }

  const stopListening = store.subscribe((state, before) => {
    if (state.messages === before.messages) return
    clearTimeout(timer)
    timer = setTimeout(lookForGaps, SETTLED_MS)
  })
  return () => {
    stopListening()
    clearTimeout(timer)
  }
}
