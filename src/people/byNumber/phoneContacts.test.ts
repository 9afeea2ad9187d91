/*
 * Checks how createPhoneContacts settles a race between its regular look and a change that
 * somebody makes. Each request gets a promise that the test resolves by hand, so the answers can
 * arrive in the wrong order.
 */
import { expect, test, vi } from 'vitest'

import type { PhoneAuth, PhoneContactsAnswer } from '../../accounts/index.ts'
import { createTestAppState } from '../../service/testing/appState.ts'
import { createPhoneContacts } from './phoneContacts.ts'

const vera = { user_id: 'vera', phone: '+79005550117', display_name: '' }

test('a look that began before a change does not put the old value back', async () => {
  const answers: PromiseWithResolvers<PhoneContactsAnswer>[] = []
  const getContacts = vi.fn<PhoneAuth['getContacts']>(() => {
    answers.push(Promise.withResolvers())
    return answers.at(-1)!.promise
  })
  const contacts = createPhoneContacts({
    phone: { getContacts },
    userId: 'anna',
    appState: createTestAppState(),
  })
  // Sends the first request, answers[0]; the change below sends answers[1].
  const stop = contacts.follow()
  const change = contacts.setDiscoverable(true)
  // Dropped because the first change is still busy, so the service sees two calls and not three.
  void contacts.remove() // one change at a time
  answers[1].resolve({ matches: [vera], discoverable: true })
  await change
  // This look began at count 0 and the change has raised the count since, so its empty list is
  // thrown away.
  answers[0].resolve({ matches: [], discoverable: false })
  // Lets the late answer run through all its awaits before the state is compared.
  await new Promise((resolve) => setTimeout(resolve))
  expect(contacts.store.getState()).toEqual({
    matches: [{ ...vera, name: '+79005550117' }], // whoever has no name goes by the number
    discoverable: true,
    isBusy: false,
    error: undefined,
  })
  expect(getContacts.mock.calls).toEqual([['anna'], ['anna', { discoverable: true }]])
  stop()
})
