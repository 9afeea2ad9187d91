/*
 * Supplies tests with a repository that keeps its data in memory and with a filled-in draft to
 * save in it. Each call of `createComputer` makes new stores, so two computers of one person share
 * that person's client but nothing kept locally.
 */
import type { Person } from '../../../../dev/service/tests/person.ts'
import { createTestAppState } from '../../../service/testing/appState.ts'
import { createMemoryStore } from '../../../service/testing/stores.ts'
import type { AgentDraft } from '../records/index.ts'
import { createAiPlatformRepository } from '../repository.ts'

/** A computer that has kept nothing yet, with somebody signed in, or with no service at all. */
export function createComputer(person: Person | null) {
  const keyValue = createMemoryStore()
  return createAiPlatformRepository({
    backend: person?.client ?? null,
    keyValue,
    secure: createMemoryStore(),
    appState: createTestAppState(),
    // Without a person this is null, just as `backend` is.
    userId: () => person?.id ?? null,
  })
}

/**
 * `changes` comes last and wins over the sample, and a new id each time keeps two drafts apart. As
 * it stands the draft is neither ready nor past 'draft', so `localListings` leaves it out until a
 * change sets one of the two.
 */
export const draftOf = (changes: Partial<AgentDraft> = {}): AgentDraft => ({
  id: crypto.randomUUID(),
  name: 'Редактор писем',
  avatar: '✉️',
  category: 'content',
  language: 'ru',
  description: 'Правит письма',
  role: 'Редактор',
  instructions: 'Делай письма короче.',
  responseStyle: 'Сначала готовый текст.',
  limitations: 'Не меняет смысл.',
  modelStrategy: { mode: 'auto' },
  capabilities: ['editing'],
  toolTypes: ['gmail', 'pigeons'],
  permissions: { read: 'auto', draft: 'auto', write: 'approval', external_action: 'blocked' },
  priceType: 'free',
  testPassed: true,
  readyToUse: false,
  status: 'draft',
  updatedAt: '2027-01-01T00:00:00.000Z',
  ...changes,
})
