/*
 * Feeds candidates and descriptions to the store in different orders and compares what it passes
 * on, and in which order. Each case is a title, a script of calls and the expected names. The user
 * name in a description decides which candidates fit it.
 */
import { expect, test } from 'vitest'

import { createCandidates } from './candidates.ts'

const way = (name: string, usernameFragment?: string) => ({
  candidate: name,
  ...(usernameFragment && { usernameFragment }),
})
const description = (userName: string) => `v=0\r\na=ice-ufrag:${userName}\r\n`

test.each<[string, (ways: ReturnType<typeof createCandidates>) => void, string[]]>([
  [
    'wait for their description, in order',
    (ways) => {
      ways.receive('anna', 1, way('a', 'one'))
      ways.receive('anna', 2, way('b', 'one'))
      ways.described('anna', description('one'))
      ways.receive('anna', 3, way('c', 'one'))
    },
    ['a', 'b', 'c'],
  ],
  [
    'go in once, however often they are read',
    (ways) => {
      ways.described('anna', description('one'))
      ways.receive('anna', 1, way('a', 'one'))
      ways.receive('anna', 1, way('a', 'one'))
    },
    ['a'],
  ],
  [
    'of an earlier page are left out',
    (ways) => {
      ways.receive('anna', 1, way('old', 'before'))
      ways.described('anna', description('one'))
      ways.receive('anna', 2, way('older', 'before'))
    },
    [],
  ],
  [
    'of a restart wait until it is agreed on',
    (ways) => {
      ways.described('anna', description('one'))
      // Kept but not passed on, since the description applied now is "one". The description "two"
      // goes through all that were kept and lets this one in, while "present" no longer fits.
      ways.receive('anna', 1, way('new', 'two'))
      ways.receive('anna', 2, way('present', 'one'))
      ways.described('anna', description('two'))
    },
    ['present', 'new'],
  ],
  [
    'that came early outlive the connection before',
    (ways) => {
      ways.described('anna', description('one'))
      ways.receive('anna', 1, way('early', 'two'))
      ways.disconnected('anna')
      // Without a user name it fits whichever description comes next. It waits here only because
      // the disconnect took the applied one away.
      ways.receive('anna', 2, way('nameless'))
      ways.described('anna', description('two'))
    },
    ['early', 'nameless'],
  ],
  [
    'are cut off where a flood begins, until the next description',
    (ways) => {
      ways.described('anna', description('one'))
      // Ids 0 to 99 use up the hundred allowed for one description, so the 4900 after them are not
      // passed on. The next description counts from zero, and only "b" fits it.
      for (let id = 0; id < 5000; id += 1) ways.receive('anna', id, way(id < 100 ? 'a' : 'flood', 'one'))
      ways.receive('anna', 5000, way('b', 'two'))
      ways.described('anna', description('two'))
    },
    [...Array<string>(100).fill('a'), 'b'],
  ],
])('ways to reach somebody %s', (_, happens, expected) => {
  const added: string[] = []
  happens(createCandidates((_peer, { candidate }) => added.push(candidate)))
  expect(added).toEqual(expected)
})
