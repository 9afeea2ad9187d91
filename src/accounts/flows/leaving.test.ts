/*
 * Plays a sign-out right after a message was sent, and expects the message to reach the other
 * person all the same. The chat is open on both sides before the network rule is set, so that rule
 * touches only what is sent afterwards.
 */
import { expect, test } from 'vitest'

import { createWorld, soon, soonEqual } from '../../messaging/journeys/world.ts'
import { createAccounts } from '../accounts.ts'

const world = createWorld()

test('what somebody wrote just before they sign out still arrives', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const laptop = await world.arriveAs(await anna.person.anotherComputer(world.folder()))
  const { environment, network } = laptop.person
  const accounts = createAccounts({ environment, foundation: laptop.foundation })
  await soon(() => expect(accounts.store.getState().user).toMatchObject({ isProtected: true }))
  const { id } = await laptop.startDirect(boris.userId)
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await boris.open(id)

  network.decide((url, init) => (/\/messages\b/.test(url) && init?.method === 'POST' ? 3_000 : 'pass'))
  await laptop.sendText(id, 'до встречи')
  // Signing out flushes the outbox before it clears the local cache; in the other order the text
  // would be gone.
  await accounts.signOut()
  expect(accounts.store.getState().user).toBeNull()
  await soonEqual(() => boris.texts(id), ['до встречи'])
  accounts.stop()
})
