/*
 * Checks which target offer proposes and which ones it lists, for each origin, choice and lack of
 * places. Each row replaces some of the default arguments and names the expected target and list.
 */
import { expect, test } from 'vitest'
import { offer, type Target } from './targets.ts'

const room = (id: string): Target => ({ type: 'room', id, name: id })
const project = (id: string): Target => ({ type: 'project', id, name: id })
const [r1, r2, p1] = [room('r1'), room('r2'), project('p1')]
const nowhere = { roomId: undefined, projectId: undefined }

// In the first row both origins match and the room wins. In the fifth the chosen id is that of p1
// but the type is room, so nothing matches and the first room is proposed.
test.each([
  ['a room one came from', { from: { roomId: 'r2', projectId: 'p1' } }, r2, [r2]],
  ['a project one came from', { from: { ...nowhere, projectId: 'p1' } }, p1, [p1]],
  ['a room that one may not manage', { from: { ...nowhere, roomId: 'other' } }, r1, [p1, r1, r2]],
  ['what was chosen', { chosen: p1 }, p1, [p1, r1, r2]],
  ['what was chosen and is gone', { chosen: room('p1') }, r1, [p1, r1, r2]],
  ['no room', { rooms: [] }, p1, [p1]],
  ['nothing', { rooms: [], projects: [] }, undefined, []],
])('%s', (_, given, target, targets) => {
  const all = { rooms: [r1, r2], projects: [p1], from: nowhere, chosen: undefined }
  const { target: proposed, targets: offered } = offer({ ...all, ...given })
  expect([proposed, offered]).toEqual([target, targets])
})
