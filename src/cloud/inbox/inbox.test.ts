/*
 * Runs the inbox against a fake service and fake timers, and reads what it learned from its store.
 * Each test changes `service` or `visible`, lets time pass and compares names, whole states or
 * calls. Advancing by 0 ms lets pending answers arrive; `pass` moves on to the next regular round.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CloudInboxChat } from '../../../supabase/functions/_cloud/contract.ts'
import { createInbox } from './inbox.ts'

const entry = (name: string, kind: CloudInboxChat['kind'] = 'channel'): CloudInboxChat => ({
  id: name,
  name,
  kind,
  unread: 0,
  preview: '',
  updated_at: '2026-10-15T07:00:00Z',
})

let service: { enabled: boolean; chats: CloudInboxChat[]; fails?: boolean; wait?: Promise<void> }
let visible: boolean
let inbox: ReturnType<typeof createInbox>
const calls = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  calls.mockClear()
  visible = true
  service = { enabled: true, chats: [entry('Мастер', 'service'), entry('Ладога')] }
  const call = async (method: string) => {
    calls(method)
    // Read before the wait, so a call answers from the service it began with, even if the test has
    // replaced `service` meanwhile.
    const { enabled, chats, fails, wait } = service
    await wait
    if (fails) throw new Error('lost')
    return method === 'inbox' ? chats : { enabled }
  }
  const appState = { isVisible: () => visible, observe: () => () => {} }
  inbox = createInbox({ call, appState })
})
afterEach(() => {
  // Selecting nobody stops the repeated asking before the real timers return.
  inbox.selectUser(null)
  vi.useRealTimers()
})

const names = () => inbox.store.getState().chats.map(({ name }) => name)
/**
 * As long as `PASS_MS` in `inbox.ts`; the two have to change together.
 */
const pass = () => vi.advanceTimersByTimeAsync(15_000)

test('what was there stays while the service is away, and goes when it is switched off', async () => {
  inbox.selectUser('anna')
  expect(names()).toEqual([])
  await vi.advanceTimersByTimeAsync(0)
  expect(names()).toEqual(['Ладога']) // the service that makes bots is no chat
  const before = inbox.store.getState()

  service.fails = true
  await pass()
  expect(names()).toEqual(['Ладога'])

  // The clone has equal content but new objects, so the identity check below passes only if the
  // inbox recognises equal chats and keeps its old state.
  Object.assign(service, { fails: false, chats: structuredClone(service.chats) })
  await pass()
  expect(inbox.store.getState()).toBe(before) // nobody has to draw the same again

  service.enabled = false
  await pass()
  expect(inbox.store.getState()).toEqual({ enabled: false, chats: [], waiting: false })
})

test('an answer that was meant for somebody else is dropped', async () => {
  const slow = Promise.withResolvers<void>()
  service.wait = slow.promise
  inbox.selectUser('anna')
  service = { enabled: true, chats: [entry('Кофе', 'bot')] }
  inbox.selectUser('boris')
  await vi.advanceTimersByTimeAsync(0)
  expect(names()).toEqual(['Кофе'])
  // Anna's answer comes last, after Boris's is already in the store; by then the generation has
  // moved on, so it must change nothing.
  slow.resolve()
  await vi.advanceTimersByTimeAsync(0)
  expect(names()).toEqual(['Кофе'])
})

test('nobody is asked while nobody looks', async () => {
  inbox.selectUser('anna')
  await vi.advanceTimersByTimeAsync(0)
  // Forgets the calls of the first round, so that only those made while hidden would count.
  calls.mockClear()
  visible = false
  await pass()
  expect(calls).not.toHaveBeenCalled()
})
