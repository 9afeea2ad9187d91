// Members of a chat who don't use the page they were given.
import { expect, test } from 'vitest'

import { answer } from '../../service/requests.ts'
import type { SignalRow } from '../service/rows.ts'
import { createCallingWorld, soonEqual, type Caller } from './world.ts'

const world = createCallingWorld()

test('whoever was invited and hasn’t accepted can’t listen in', async () => {
  const [anna, boris, eve] = await Promise.all([1, 2, 3].map(() => world.arrive()))
  // Eve is invited like boris but doesn't accept, so she knows the call and its id without being
  // in it.
  await anna.calls.startCall(await world.group(anna, [boris, eve]))
  await soonEqual(() => [boris.phase(), eve.phase()], ['incoming', 'incoming'])
  await boris.calls.acceptCall()
  await soonEqual(() => [anna.phase(), boris.phase()], ['active', 'active'])

  const sdp = 'a=ice-ufrag:eve\na=fingerprint:sha-256 eve\n'
  // Written straight to the service under eve's own account, past whatever her page would or
  // wouldn't send.
  for (const { userId } of [anna, boris]) await signal(eve, userId, 'offer', { type: 'offer', sdp })
  // The right outcome is that nothing comes, which can't be polled for, so anna and boris get a
  // second in which they could answer.
  await new Promise((resolve) => setTimeout(resolve, 1000))
  expect(await heardBy(eve)).toEqual([])

  // Only the acceptance was lacking: with it she joins like anybody else.
  await eve.calls.acceptCall()
  await soonEqual(eve.phase, 'active')
})

test('nonsense from one member keeps nobody else from talking', async () => {
  const [anna, boris, eve, late] = await Promise.all([1, 2, 3, 4].map(() => world.arrive()))
  const others = [boris, eve, late]
  await anna.calls.startCall(await world.group(anna, others))
  await soonEqual(() => others.map(({ phase }) => phase()), ['incoming', 'incoming', 'incoming'])
  await Promise.all([boris, eve].map(({ calls }) => calls.acceptCall()))
  await soonEqual(() => [anna, boris, eve].map(({ phase }) => phase()), ['active', 'active', 'active'])

  // Most of these fail on their shape, such as an offer without sdp. The answer with 'broken' has
  // two proper strings and passes readDescription, so it has to be survived further on.
  const nonsense = [7, [], {}, { type: 'offer' }, { type: 'answer', sdp: 'broken' }, { candidate: {} }]
  // Two people, three kinds and six payloads make 36 signals, many of them of a kind that doesn't
  // fit the payload.
  for (const { userId } of [anna, boris])
    for (const kind of ['offer', 'answer', 'ice'] as const)
      for (const payload of nonsense) await signal(eve, userId, kind, payload)
  // A thousand parts, where readDescription takes eight at most.
  await signal(eve, anna.userId, 'offer', { type: 'offer', sdp: 'm=audio\n'.repeat(1000) })

  // Someone who joins now needs new connections with anna and boris, which shows that their pages
  // still handle signals.
  await late.calls.acceptCall()
  await soonEqual(late.phase, 'active')
  expect([anna, boris].map(({ phase, error }) => [phase(), error()])).toEqual([
    ['active', null],
    ['active', null],
  ])
})

const signals = ({ somebody }: Caller) => somebody.person.environment.backend.from('audio_call_signals')

/**
 * The sender's own state supplies the call, so this works only while the sender has one; an
 * invitation is enough.
 */
const signal = (from: Caller, to: string, kind: SignalRow['kind'], payload: unknown) =>
  answer(
    signals(from).insert({
      call_id: from.state().call!.id,
      sender_id: from.userId,
      target_user_id: to,
      kind,
      payload,
    }),
  )

/**
 * What the service hands this person, without the signals they sent themselves.
 */
const heardBy = async (person: Caller) =>
  (await answer<SignalRow[]>(signals(person).select())).filter(({ sender_id }) => sender_id !== person.userId)
