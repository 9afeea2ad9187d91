import type { GroupMember } from '../../messaging/index.ts'

export type Mention = { start: number; end: number; query: string }

/** The "@name" that the caret stands behind; an "@" within a word, as in a mail address, is none. */
export function mentionQueryAt(text: string, caret: number): Mention | null {
  const found = /(?:^|[\s([{"'])@([a-z\d_]*)$/i.exec(text.slice(0, caret))
  if (!found) return null
  const [, query] = found
  return { start: caret - query.length - 1, end: caret, query: query.toLowerCase() }
}

export function mentionedMembers(
  members: readonly GroupMember[],
  query: string,
  userId: string,
): GroupMember[] {
  return members
    .filter(
      ({ id, handle, displayName }) =>
        id !== userId &&
        (handle.toLowerCase().startsWith(query) || displayName.toLowerCase().includes(query)),
    )
    .toSorted((a, b) => a.displayName.localeCompare(b.displayName))
}
