/*
 * Checks the rules for listing members and for who manages whom, with anna as the reader in the
 * first table and as the owner in the second.
 */
import { expect, test } from 'vitest'
import type { GroupMember } from '../../../messaging/index.ts'
import { canManage, listMembers, roleOf } from './members.ts'

const person = (id: string, groupRole?: GroupMember['groupRole']): GroupMember => ({
  id,
  handle: id,
  displayName: id,
  groupRole,
})
const [anna, boris, vera] = ['anna', 'boris', 'vera'].map((id) => person(id))

// In the last row anna isn't among the members, so she is put first and the count becomes max(2,
// 3) = 3.
test.each([
  { title: 'all are listed', members: [boris, anna], memberCount: 2, rows: 'boris anna', count: 2 },
  {
    title: 'others are yet to be listed',
    members: [anna, boris],
    memberCount: 8,
    rows: 'anna boris',
    count: 8,
  },
  { title: 'oneself is missing', members: [boris, vera], memberCount: 2, rows: 'anna boris vera', count: 3 },
])('$title', ({ members, memberCount, rows, count }) => {
  const listed = listMembers({ members, memberCount }, anna)
  expect([listed.rows.map(({ id }) => id).join(' '), listed.count]).toEqual([rows, count])
})

test.each([
  { reader: 'the owner', userId: 'anna', canManageMembers: true, managed: ['boris', 'vera'] },
  { reader: 'an admin', userId: 'boris', canManageMembers: true, managed: ['vera'] },
  { reader: 'a member', userId: 'vera', canManageMembers: false, managed: [] },
])('$reader manages $managed', ({ userId, canManageMembers, managed }) => {
  // Only boris has a groupRole; anna is the owner through ownerId and vera a member by default.
  // The roles are the same for each reader, while canManage depends on userId and
  // canManageMembers.
  const members = [anna, person('boris', 'admin'), vera]
  const group = { members, memberCount: 3, ownerId: 'anna', canManageMembers }
  expect(members.filter((member) => canManage(member, group, userId)).map(({ id }) => id)).toEqual(managed)
  expect(members.map((member) => roleOf(member, group))).toEqual(['owner', 'admin', 'member'])
})
