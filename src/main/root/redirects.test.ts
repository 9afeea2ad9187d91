/*
 * Checks the rules that decide where a path leads: redirectFrom for people with and without
 * unfinished sign-up steps, isPrivate for those signed out, and validCloudRoute for links. One
 * test reads the real routes folder, so a new AI screen is covered without being listed here.
 */
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { isPrivate, redirectFrom } from './redirects.ts'
import { validCloudRoute } from './watchers/cloudRoutes.ts'

const user = (needsProfileName: boolean, needsPhoneOnboarding: boolean) => ({
  needsProfileName,
  needsPhoneOnboarding,
})

test.each([
  ['/agents', null, '/'],
  ['/agents', user(false, false), '/chats'],
  ['/chats', user(false, false), undefined],
  ['/chats', user(true, false), '/profile-onboarding'],
  ['/chats', user(false, true), '/phone-onboarding'],
  // Whoever needs both goes to the first and may stay there.
  ['/phone-onboarding', user(true, true), '/profile-onboarding'],
  ['/profile-onboarding', user(true, true), undefined],
])('from %s with %o to %s', (path, needs, to) => expect(redirectFrom(path, needs)).toBe(to))

test('no address of the AI platform opens anything while it is switched off', () => {
  const folder = join(import.meta.dirname, '../../../routes')
  // A screen counts as part of the AI platform when its source mentions the AI folder.
  const ofAi = globSync('**/*.tsx', { cwd: folder }).filter((file) =>
    readFileSync(join(folder, file), 'utf8').includes('/src/ai/'),
  )
  // Without this a search that finds nothing would pass, since the list below would be empty too.
  expect(ofAi.length).toBeGreaterThan(30)
  // 'agents/index.tsx' and 'agents.tsx' both become '/agents'.
  const paths = ofAi.map((file) => `/${file.replace(/(\/index)?\.tsx$/, '')}`)
  const open = paths.filter(
    (path) => redirectFrom(path, null) !== '/' || redirectFrom(path, user(false, false)) !== '/chats',
  )
  expect(open).toEqual([])
})

test.each([
  ['/', false],
  ['/chats', true],
  ['/chat/1', true],
  ['/c/knigi_2', false], // kept until they have signed in
])('%s is only for those who are signed in: %s', (path, closed) => expect(isPrivate(path)).toBe(closed))

const id = '0b7c2a90-4a1e-4f5e-9a3e-5f7a0c1d2e3f'

// A name takes 5 to 32 characters from a small letter on, so 'abc' is too short and 'Knigi' fails
// at its capital. The pattern is anchored at both ends, which rules out '/..', a line break and a
// full address.
test.each([
  ['/bots', true],
  ['/c/knigi_2', true],
  [`/j/${id}`, true],
  [`/cloud/${id}`, true],
  ['/c/abc', false],
  ['/c/Knigi', false],
  [`/j/${id}/..`, false],
  ['/bots\n', false],
  ['/chat/1', false],
  ['https://example.com/bots', false],
])('a link may open %j: %s', (path, may) => expect(validCloudRoute(path)).toBe(may))
