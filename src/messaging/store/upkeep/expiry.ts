// Takes messages off the screen when their time has come.
import type { Chats } from '../chats.ts'
import { previewOf } from '../chats.ts'
import { isExpired } from '../windows/merge.ts'

export function createExpirySweep({ chats, now }: { chats: Chats; now: () => number }) {
  return function sweep() {
    const time = now()
    const { conversations, messages } = chats.get()
    // A row carries only the time of its preview, so it is wrapped to be judged by the same rule
    // as a message.
    const isOver = (expiresAt: string | undefined) => isExpired({ expiresAt }, time)
    // Looking first spares a new list every few seconds when nothing is over. The chat itself
    // stays; only its preview is emptied, even when its window isn't loaded.
    if (conversations.some((row) => isOver(row.lastMessageExpiresAt))) {
      chats.setList(
        conversations.map((row) =>
          isOver(row.lastMessageExpiresAt) ? { ...row, ...previewOf(undefined) } : row,
        ),
      )
    }
    for (const [id, window] of Object.entries(messages)) {
      if (window.some((message) => isExpired(message, time))) {
        chats.setWindow(
          id,
          window.filter((message) => !isExpired(message, time)),
        )
      }
    }
  }
}
