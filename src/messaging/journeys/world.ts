// A service and people with computers of their own, all in one process.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createMessenger, type Messenger } from '../engine.ts'
import { createPerson, dressed, type Person } from '../testing/index.ts'

export type Somebody = Messenger & {
  person: Person
  userId: string
  /** The texts of a chat's window, oldest first. */
  texts(conversationId: string): string[]
  /** Opens the chat and looks at it. */
  open(conversationId: string): Promise<void>
  end(): Promise<void>
}

vi.setConfig({ testTimeout: 60_000 }) // whole journeys, beside whatever else this machine does

const PATIENCE = { timeout: 30_000, interval: 20 }
/** Waits until something holds. */
export const soon = (check: () => unknown) => vi.waitFor(check, PATIENCE)
export const soonEqual = <T>(read: () => T, expected: unknown) => soon(() => expect(read()).toEqual(expected))

export function sitDown(person: Person): Somebody {
  const messenger = createMessenger(person.environment)
  messenger.selectUser(person.userId)
  return dressed(messenger, {
    person,
    userId: person.userId,
    texts: (id: string) => (messenger.store.getState().messages[id] ?? []).map(({ plaintext }) => plaintext),
    async open(conversationId: string) {
      person.openChat(conversationId)
      await messenger.ensureConversationMessages(conversationId)
    },
    async end() {
      messenger.close()
      await person.kill()
    },
  })
}

/** One service for a test file, and as many people as it asks for. */
export function createWorld() {
  let service: Service
  let directory: string
  const present: Somebody[] = []

  beforeAll(async () => {
    service = await startService({})
    directory = await mkdtemp(join(tmpdir(), 'talvek-'))
  })
  afterAll(async () => {
    await Promise.all(present.map((one) => one.end()))
    await service.close()
    await rm(directory, { recursive: true, force: true })
  })

  const folder = () => join(directory, crypto.randomUUID())
  async function settled(one: Somebody) {
    present.push(one)
    await soonEqual(() => one.store.getState().loading, false)
    await one.foundation.device.ensureDeviceRegistered(one.userId).catch(() => {}) // may be offline
    return one
  }

  return {
    folder,
    /** Past all rights, for what no page could bring about. */
    query: ((...asked) => service.query(...asked)) as Service['query'],
    /** When no key of a direct chat has come for a minute, the service asks the next caller for one. */
    passKeyMinute: (conversationId: string) =>
      service.query(
        `update public.conversations set key_promised_at = now() - interval '61 s' where id = $1`,
        [conversationId],
      ),
    arrive: async (options: { handle?: string; now?: () => number } = {}) =>
      settled(sitDown(await createPerson({ service, directory: folder(), ...options }))),
    /** The same person, at this computer after a restart or at another one. */
    arriveAs: async (person: Person) => settled(sitDown(person)),
  }
}
