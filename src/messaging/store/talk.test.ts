/*
 * Lets two complete messengers talk through one real service and checks what each of them ends up
 * with on screen. The service and a temporary directory are made once before the test and removed
 * after it; within that directory each person has a folder of their own, so neither finds what the
 * other stored.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createMessenger } from '../engine.ts'
import { createPerson, type Person } from '../testing/index.ts'

let service: Service
let directory: string
beforeAll(async () => {
  service = await startService({})
  directory = await mkdtemp(join(tmpdir(), 'talvek-'))
})
afterAll(async () => {
  await service.close()
  await rm(directory, { recursive: true, force: true })
})

/**
 * Returns as soon as the user is selected, while the list may still be loading; who needs it
 * loaded has to wait.
 */
function open(person: Person) {
  const messenger = createMessenger(person.environment)
  messenger.selectUser(person.userId)
  return messenger
}

test('two people talk', async () => {
  const anna = await createPerson({ service, directory: join(directory, 'a') })
  const boris = await createPerson({ service, directory: join(directory, 'b') })
  const a = open(anna)
  const b = open(boris)
  await vi.waitFor(() => expect(b.store.getState().loading).toBe(false))
  const { id, missingKeys } = await a.startDirect(boris.userId)
  expect(missingKeys).toBe(0)
  await a.ensureConversationMessages(id)
  await a.sendText(id, 'Привет!')
  await vi.waitFor(() => expect(b.store.getState().conversations[0]?.lastMessage).toBe('Привет!'), 5000)
  await b.ensureConversationMessages(id)
  await b.sendText(id, 'И тебе привет')
  // The whole list is compared, so a doubled or misplaced message fails here as well as a wrong
  // status.
  await vi.waitFor(
    () =>
      expect(a.store.getState().messages[id].map((m) => [m.plaintext, m.status])).toEqual([
        ['Привет!', 'delivered'],
        ['И тебе привет', 'sent'],
      ]),
    5000,
  )
  a.close()
  b.close()
  await anna.kill()
  await boris.kill()
})
