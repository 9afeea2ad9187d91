/*
 * Takes one group call from the first ring to its end with four people. Two accept one after the
 * other, one declines, and the one who began it leaves first. Clara never hangs up herself: she
 * becomes idle once boris has left her alone.
 */
import { expect, test } from 'vitest'

import { createCallingWorld, soonEqual, type Caller } from './world.ts'

const world = createCallingWorld()
/**
 * Polls the phases of all the given people together, so they must have the phase at the same
 * moment.
 */
const everybody = (phase: string, ...people: Caller[]) =>
  soonEqual(
    () => people.map((person) => person.phase()),
    people.map(() => phase),
  )

test('a group rings everybody who is free; one refuses, another leaves, and the call goes on until the last', async () => {
  const [anna, boris, clara, dora] = await Promise.all([1, 2, 3, 4].map(() => world.arrive()))
  const others = [boris, clara, dora]
  const group = await world.group(anna, others)

  await anna.calls.startCall(group)
  await everybody('incoming', ...others)
  // A group call has no single peer; the conversation tells what is ringing.
  expect(boris.state()).toMatchObject({ peer: null, conversation: { id: group } })

  await boris.calls.acceptCall()
  await everybody('active', anna, boris)
  await dora.calls.declineCall()
  await everybody('idle', dora)
  expect(clara.phase()).toBe('incoming') // it may still join those who talk
  await clara.calls.acceptCall()
  await everybody('active', anna, boris, clara)

  await anna.calls.hangUp() // also whoever began it may go
  await everybody('idle', anna)
  await everybody('active', boris, clara)
  await boris.calls.hangUp()
  await everybody('idle', boris, clara)
  expect([boris, clara, dora].map(({ notices }) => notices.missed)).toEqual([[], [], []])
})
