import type { GroupMember } from '../../types.ts'
import type { Chats } from '../chats.ts'

/** Each minute brings news of everybody, and signs of life come less than 90 seconds apart. */
const GONE_MS = 150_000

/** Without the service nobody says that a person has left: then the time does. */
export function createPresenceSweep({ chats, now }: { chats: Chats; now: () => number }) {
  return function sweep() {
    const isGone = ({ isOnline, lastSeenAt }: GroupMember) =>
      isOnline && Date.parse(lastSeenAt ?? '') < now() - GONE_MS
    const { conversations } = chats.get()
    if (!conversations.some(({ members }) => members.some(isGone))) return
    chats.setList(
      conversations.map((row) => ({
        ...row,
        members: row.members.map((member) => (isGone(member) ? { ...member, isOnline: false } : member)),
      })),
    )
  }
}
