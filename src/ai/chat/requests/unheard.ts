// What was written before a room's agents could hear it: without a connection, just before Talvek was closed, or before
// this page knew of them. It is kept on this computer until the service has it, and told as soon as the room is open.
import type { Message, Messenger } from '../../../messaging/index.ts'
import type { AiPlatformRepository } from '../../data/index.ts'
import type { RoomPlace } from '../place.ts'

export type Unheard = ReturnType<typeof createUnheard>

export function createUnheard({
  place: { userId, roomId, scope },
  messenger,
  data,
}: {
  place: Pick<RoomPlace, 'userId' | 'roomId' | 'scope'>
  messenger: Pick<Messenger, 'store'>
  data: Pick<AiPlatformRepository, 'unheardMessages' | 'keepUnheard' | 'forgetUnheard'>
}) {
  const inBackground = (change: Promise<void>) => void change.catch(() => {})
  const keep = (messageIds: readonly string[]) => inBackground(data.keepUnheard(userId, roomId, messageIds))

  let wanted: readonly string[] = []
  let hear: ((message: Message) => void) | undefined

  function look() {
    if (!wanted.length || !hear) return
    const found = (messenger.store.getState().messages[roomId] ?? []).filter(({ id }) => wanted.includes(id))
    wanted = wanted.filter((id) => !found.some((message) => message.id === id))
    for (const message of found) if (!scope.isAbout(roomId, message.id)) hear(message)
  }

  return {
    keep,
    forget: (messageId: string) => inBackground(data.forgetUnheard(userId, roomId, messageId)),

    /** Sent before this page knew of the agents. */
    add(messageIds: readonly string[]) {
      if (!messageIds.length) return
      keep(messageIds)
      wanted = [...wanted, ...messageIds]
      look()
    },

    /** While the room is on the screen: its messages may come later. */
    show(tell: (message: Message) => void): () => void {
      hear = tell
      void data.unheardMessages(userId, roomId).then((kept) => {
        wanted = [...new Set([...wanted, ...kept])]
        look()
      })
      const stopListening = messenger.store.subscribe(look)
      return () => {
        hear = undefined
        stopListening()
      }
    },
  }
}
