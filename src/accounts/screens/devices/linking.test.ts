/*
 * Plays the computer that shows a code against the one that types it, through one started service,
 * and then checks the labels for the last visit. The owner is shared by the tests, while
 * `showCode` gives each a linking object of its own that is already polling. Each side learns of
 * the other by asking the service, so the tests wait for a state instead of expecting it at once.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../../dev/service/index.ts'
import { i18n, loadLanguage } from '../../../i18n/index.ts'
import { startComputer, type Computer } from '../../testing/computer.ts'
import { createCodeEntry } from '../entry/code/codeEntry.ts'
import { deviceLastSeenLabel } from './lastSeen.ts'
import { createLinking, isClaimed } from './linking.ts'

let service: Service
let owner: Computer
beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
  owner = startComputer(service)
  await owner.accounts.createPasswordAccount('anna2026', 'Пароль из десяти')
  await owner.foundation.device.ensureDeviceRegistered(owner.user()!.id)
})
afterAll(async () => {
  owner.kill()
  await service.close()
})

/**
 * The polls are 1.4 s apart, longer than the one second that `waitFor` allows by default.
 */
const soon = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 })

async function showCode() {
  const linking = createLinking({ accounts: owner.accounts, userId: owner.user()!.id })
  const pause = linking.follow()
  await soon(() => expect(linking.store.getState().offer).toBeDefined())
  return { linking, pause, offer: linking.store.getState().offer! }
}

/**
 * Asks the service itself, since the store holds just the answer to its last poll and the polling
 * may have been stopped.
 */
const stateOf = async (requestId: string) => (await owner.accounts.links!.getOwnedDeviceLink(requestId)).state

test('a code stays while another screen covers it, and ends with its own', async () => {
  const { linking, pause, offer } = await showCode()
  pause()
  const pauseAgain = linking.follow()
  await owner.network.settled()
  // The second `follow` must not make another offer: the same code, still 'waiting' at the
  // service, shows that the first one lived on.
  expect(linking.store.getState().offer?.code).toBe(offer.code)
  expect(await stateOf(offer.requestId)).toBe('waiting')
  pauseAgain()
  linking.leave()
  await soon(async () => expect(await stateOf(offer.requestId)).toBe('cancelled'))
})

test('whoever is being let in comes in, although nobody looks at the code and their line was down', async () => {
  const { linking, pause, offer } = await showCode()
  const next = startComputer(service)
  const entry = createCodeEntry(next.accounts)
  // Lower case, a leading space and trailing words must not matter: `linkCodeDigits` takes the
  // code out of them.
  entry.type(` ${offer.code!.toLowerCase()} and more`)
  await entry.connect()
  const stopWaiting = entry.follow(entry.store.getState().claim!)
  await soon(() => expect(isClaimed(linking.store.getState().offer)).toBe(true))

  next.setOnline(false)
  // Approval waits until the computer has tried at least one request offline, so its claim has to
  // outlive a failed poll.
  const asked = next.network.seen.length
  await soon(() => expect(next.network.seen.length).toBeGreaterThan(asked))
  // `approve` sets `isApproving` before its first await. `leave`, called while the approval is
  // under way, sees that and does not cancel the offer.
  const approval = linking.approve()
  pause()
  linking.leave()
  await approval
  next.setOnline(true)
  await soon(() => expect(next.user()).toMatchObject({ handle: 'anna2026', isLinkedProfile: true }))
  stopWaiting()
  next.kill()
})

test('a request that was taken back gives the code field back', async () => {
  const { linking, pause, offer } = await showCode()
  const next = startComputer(service)
  const entry = createCodeEntry(next.accounts)
  entry.type(offer.code!)
  await entry.connect()
  const stopWaiting = entry.follow(entry.store.getState().claim!)
  pause()
  linking.leave()
  // Here nobody has approved, so `leave` cancels the claimed offer. The waiting side reads that in
  // its next poll and drops the claim, but keeps the typed code.
  await soon(() => expect(entry.store.getState().error).toBe(i18n.t('deviceLink.expired')))
  expect(entry.store.getState()).toMatchObject({ claim: undefined, isWaiting: false, code: offer.code })
  stopWaiting()
  next.kill()
})

// Now is fixed at 1e12 ms. 89 s is below the limit of 1.5 minutes; 90 s is exactly 1.5 and rounds
// to 2, so a label of one minute does not occur. A time 5 s ahead gives a negative age and counts
// as active.
test.each([
  [-5, 'сейчас активно'],
  [89, 'сейчас активно'],
  [90, '2 мин назад'],
  [20 * 60, '20 мин назад'],
  [2 * 60 * 60, new Date(1e12 - 2 * 60 * 60_000).toLocaleString()],
])('seen %i s ago: %s', (seconds, label) => {
  expect(deviceLastSeenLabel(new Date(1e12 - seconds * 1000).toISOString(), 1e12)).toBe(label)
})
