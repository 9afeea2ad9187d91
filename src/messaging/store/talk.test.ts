import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createStore } from 'zustand/vanilla'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createFoundation } from '../foundation.ts'
import { createSession } from '../session.ts'
import { signedOutState } from '../signedOut.ts'
import { createPerson, type Person } from '../testing/index.ts'
import type { MessengerState } from '../types.ts'
import { createMatter } from './matter.ts'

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

function engine(person: Person) {
  const { environment, userId } = person
  const store = createStore<MessengerState>(() => ({ ...signedOutState, actorId: userId, loading: true }))
  const foundation = createFoundation(environment)
  const matter = createMatter(() => true)
  const session = createSession({
    environment,
    foundation,
    client: environment.backend,
    store,
    userId,
    matter,
  })
  return { ...session.actions, store, close: session.close }
}

test('two people talk', async () => {
  const anna = await createPerson({ service, directory: join(directory, 'a') })
  const boris = await createPerson({ service, directory: join(directory, 'b') })
  const a = engine(anna)
  const b = engine(boris)
  await vi.waitFor(() => expect(b.store.getState().loading).toBe(false))
  const { id, missingKeys } = await a.startDirect(boris.userId)
  await a.ensureConversationMessages(id)
  await a.sendText(id, 'Привет!')
  await vi.waitFor(() => expect(b.store.getState().conversations[0]?.lastMessage).toBe('Привет!'), 5000)
  await b.ensureConversationMessages(id)
  await b.sendText(id, 'И тебе привет')
  await vi.waitFor(
    () =>
      expect(a.store.getState().messages[id].map((m) => m.plaintext)).toEqual(['Привет!', 'И тебе привет']),
    5000,
  )
  a.close()
  b.close()
  await anna.kill()
  await boris.kill()
})
