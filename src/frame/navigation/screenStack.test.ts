/*
 * Checks how addresses are matched to stack entries and how the stack of screens follows
 * navigation. A small route table is built from file names alone; its `screenAt` is tested
 * directly and then handed to `followNavigation` by `walk`, which folds a list of steps into the
 * final stack. The other cases cover hrefs built from route patterns, and paths that belong to the
 * AI platform by whole segments, not by their first letters.
 */
import { expect, test } from 'vitest'
import { hrefOf } from './href.ts'
import { createRouteTable } from './routeTable.tsx'
import { followNavigation, type OpenScreen } from './screenStack.ts'
import { isAiPlatformPath } from './switches.ts'

const load = async () => ({ default: () => null })
const files = [
  '(tabs)/_layout',
  '(tabs)/chats',
  '(tabs)/settings',
  'chat/[id]',
  'index',
  'projects/create',
  'projects/[projectId]/index',
]
const { screenAt } = createRouteTable(Object.fromEntries(files.map((file) => [`${file}.tsx`, load])))

// Both tabs give the group's id, because the group's route is the outermost match: changing tabs
// stays within one stack entry. `/projects/create` wins over `/projects/:projectId` by the
// router's ranking of fixed parts over parameters.
test.each([
  ['/', 'index'],
  ['/chats', '(tabs)'],
  ['/settings', '(tabs)'],
  ['/chat/1', 'chat/[id]'],
  ['/projects/create', 'projects/create'],
  ['/projects/7', 'projects/[projectId]/index'],
  ['/nowhere', 'elsewhere'],
])('%s is shown by %s', (pathname, screen) => expect(screenAt({ pathname })).toBe(screen))

// A parameter that fills a bracket is escaped, the rest go into the query, and undefined ones are
// dropped. A parameter replaces one of the same name already in the target.
test.each([
  ['/(tabs)/settings', {}, '/settings'],
  ['/chat/[id]', { id: 'a/b', panel: 'people', filter: undefined }, '/chat/a%2Fb?panel=people'],
  ['/chats?panel=chats', { panel: 'profile' }, '/chats?panel=profile'],
  ['/(tabs)', {}, '/'],
])('%s with %o is %s', (target, params, href) => expect(hrefOf(target, params)).toBe(href))

type Step = [action: 'PUSH' | 'REPLACE' | 'POP', path: string, key: string]

/**
 * Each result pairs the stack's own key with the path now shown; after a REPLACE within one screen
 * that key is older than the location's.
 */
function walk(...steps: Step[]): string[] {
  const stack = steps.reduce<readonly OpenScreen[]>(
    (open, [action, pathname, key]) =>
      followNavigation(open, { pathname, key, search: '', hash: '', state: null }, action, screenAt),
    [],
  )
  return stack.map((open) => `${open.key} ${open.location.pathname}`)
}

test('a chat keeps its screen while others are opened above it, or in its place', () => {
  const start: Step[] = [
    ['POP', '/chat/1', 'a'],
    ['PUSH', '/projects/create', 'b'],
  ]
  expect(walk(...start)).toEqual(['a /chat/1', 'b /projects/create'])
  expect(walk(...start, ['POP', '/chat/1', 'a'])).toEqual(['a /chat/1'])
  // Both paths resolve to `chat/[id]`, so the entry keeps key `a` and only its location changes.
  // React therefore keeps the mounted screen.
  expect(walk(['POP', '/chat/1', 'a'], ['REPLACE', '/chat/2', 'b'])).toEqual(['a /chat/2'])
  // Back to an entry that was replaced meanwhile: found by its newest key.
  expect(
    walk(['POP', '/chat/1', 'a'], ['REPLACE', '/chat/2', 'b'], ['PUSH', '/', 'c'], ['POP', '/chat/2', 'b']),
  ).toEqual(['a /chat/2'])
  // Forward again, or back to before the page was loaded.
  expect(walk(...start, ['POP', '/settings', 'z'])).toEqual(['z /settings'])
})

test.each([
  ['/agents', true],
  ['/rooms/1/brain', true],
  ['/oauth/callback', true],
  ['/new-group', false],
  ['/roomservice', false],
])('%s belongs to the AI platform: %s', (path, belongs) => expect(isAiPlatformPath(path)).toBe(belongs))
