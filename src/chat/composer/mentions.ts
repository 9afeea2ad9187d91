import type { GroupMember } from '../../messaging/index.ts'

export type Mention = { start: number; end: number; query: string }

/** Whom an "@" may mean: a member, or an agent of the room, who has a sign in place of a photo. */
export type Addressee = Pick<GroupMember, 'id' | 'handle' | 'displayName' | 'avatarUrl'> & {
  emoji?: string
  about?: string
}

/** The "@name" that the caret stands behind; an "@" within a word, as in a mail address, is none. */
export function mentionQueryAt(text: string, caret: number): Mention | null {
  const found = /(?:^|[\s([{"'])@([a-z\d_]*)$/i.exec(text.slice(0, caret))
  if (!found) return null
  const [, query] = found
  return { start: caret - query.length - 1, end: caret, query: query.toLowerCase() }
}

/** Members stand before agents. */
export function mentionedBy(
  query: string,
  members: readonly GroupMember[],
  agents: readonly Addressee[],
  userId: string,
): Addressee[] {
  const others = members
    .filter(({ id }) => id !== userId)
    .toSorted((a, b) => a.displayName.localeCompare(b.displayName))
  return [...others, ...agents].filter(
    ({ handle, displayName }) =>
      handle.toLowerCase().startsWith(query) || displayName.toLowerCase().includes(query),
  )
}
