/*
 * Runs the room activity watch against a started service and checks that renewing the session
 * never makes the shown activity unavailable, while signing out clears it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../../../../dev/service/index.ts'
import { done, register } from '../../../../dev/service/tests/person.ts'
import type { RoomActivitySnapshot } from '../records/index.ts'
import { createComputer } from '../testing/computer.ts'

let service: Service
beforeAll(async () => {
  service = await startService()
})
afterAll(() => service.close())

test('what the Brain does stays in the list while its person’s session is renewed', async () => {
  const anna = await register(service, 'anna')
  const sealed = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  const roomId = (await done(anna.client.rpc('create_group', { member_ids: [], ...sealed }))) as string

  const told: RoomActivitySnapshot[] = []
  const watch = createComputer(anna).watchRoomTaskActivity(anna.id, [roomId], (snapshot) =>
    told.push(snapshot),
  )
  // The first load has to be through before counting; otherwise an early unavailable snapshot
  // could be blamed on the renewal.
  await expect.poll(() => told.at(-1)?.available).toBe(true)
  const before = told.length
  await anna.client.auth.refreshSession()
  await watch.refresh()
  // Looks only at what was told since the renewal began, and prints the offending snapshots if
  // there are any.
  expect(told.slice(before).filter(({ available }) => !available)).toEqual([])

  await anna.client.auth.signOut()
  // Read without polling, so the snapshot must have been cleared by the time signOut resolves.
  expect(told.at(-1)).toMatchObject({ available: false, rooms: {} })
  watch.dispose()
})
