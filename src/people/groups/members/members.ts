// Who stands in a group's list of members, and what the one who reads it may do there.
import type { Conversation, GroupMember, GroupRole, Profile } from '../../../messaging/index.ts'

type Group = Pick<Conversation, 'members' | 'memberCount' | 'ownerId' | 'canManageMembers'>

/** The service may know of more members than it has listed yet; oneself is always there. */
export function listMembers({ members, memberCount }: Group, user: Profile | null) {
  const isListed = !user || members.some(({ id }) => id === user.id)
  const rows: readonly GroupMember[] = isListed ? members : [user, ...members]
  return { rows, count: Math.max(memberCount, rows.length) }
}

export const roleOf = ({ id, groupRole }: GroupMember, { ownerId }: Group): GroupRole =>
  groupRole ?? (id === ownerId ? 'owner' : 'member')

/** Managers manage everybody but themselves and the owner. */
export const canManage = ({ id }: GroupMember, { ownerId, canManageMembers }: Group, userId?: string) =>
  !!canManageMembers && id !== userId && id !== ownerId
