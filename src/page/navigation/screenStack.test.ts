/*
 * Checks how addresses are matched and built, then drives the router over an array that plays the
 * browser's history. A verb moves through that array, the router tells its subscriber, and
 * `followStep` turns this into the list of open screens that the tests compare. All of it runs
 * synchronously, except where a guard has to answer first.
 */
import { expect, test } from 'vitest'
import { hrefOf } from './href.ts'
import { createRouteTable } from './routeTable.tsx'
import { createRouter } from './router.ts'
import { followStep, type OpenScreen } from './screenStack.ts'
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
const table = createRouteTable(Object.fromEntries(files.map((file) => [`${file}.tsx`, load])))

// Paths are split before they are decoded, so `a%2Fb` stays one part. A lone `%` can't be decoded
// and is kept, empty parts drop out of `/settings/`, and `/chat/1/2` has three parts against the
// two of `chat/[id]`.
test.each([
  ['/', 'index', {}],
  ['/chats', '(tabs)', {}],
  ['/settings/', '(tabs)', {}],
  ['/chat/a%2Fb', 'chat/[id]', { id: 'a/b' }],
  ['/chat/%', 'chat/[id]', { id: '%' }],
  ['/projects/create', 'projects/create', {}],
  ['/projects/7', 'projects/[projectId]/index', { projectId: '7' }],
  ['/nowhere', undefined, undefined],
  ['/chat/1/2', undefined, undefined],
])('%s is shown by %s', (path, stack, params) => {
  const route = table.find(path)
  expect([route?.stack, route?.params]).toEqual([stack, params])
})

// A given parameter wins over the target's own query, and one that fills the path isn't repeated
// behind it.
test.each([
  ['/(tabs)/settings', {}, '/settings'],
  ['/chat/[id]', { id: 'a/b', panel: 'people', filter: undefined }, '/chat/a%2Fb?panel=people'],
  ['/chats?panel=chats', { panel: 'profile' }, '/chats?panel=profile'],
  ['/(tabs)', {}, '/'],
])('%s with %o is %s', (target, params, href) => expect(hrefOf(target, params)).toBe(href))

/** A browser's history, as far as a page can see it. */
function openBrowser(path: string) {
  // With a null state the router falls back to the key `first` and nothing below.
  const entries: { url: string; state: unknown }[] = [{ url: path, state: null }]
  let at = 0
  let wentBack = () => {}
  const url = () => new URL(entries[at].url, 'http://page')
  // Calls the listener before `go` returns, while a browser does so later. Nothing clamps `at`, so
  // a test must stay within the entries.
  const travel = (steps: number) => {
    at += steps
    wentBack()
  }
  const history = {
    // A getter, because the router holds on to this object while `at` moves.
    get state() {
      return entries[at].state
    },
    // Drops what lay ahead, as a browser does: at 0 of three entries, a push leaves two.
    pushState: (state: unknown, _: string, url: string) =>
      entries.splice(++at, Number.POSITIVE_INFINITY, { url, state }),
    replaceState: (state: unknown, _: string, url: string) => (entries[at] = { url, state }),
    go: travel,
  }
  const location = {
    get pathname() {
      return url().pathname
    },
    get search() {
      return url().search
    },
  }
  const router = createRouter({
    history,
    location,
    addEventListener: (_, listener) => (wentBack = listener),
  })

  let open: readonly OpenScreen[] = []
  const follow: Parameters<typeof router.subscribe>[0] = (place, step) =>
    (open = followStep(open, place, step, (path) => table.find(path)!.stack))
  // Subscribers hear of steps alone, so the first screen is put in by hand.
  follow(router.place(), 'push')
  router.subscribe(follow)
  return {
    ...router,
    /** The browser's own ways. */
    forward: () => travel(1),
    backward: () => travel(-1),
    screens: () => open.map(({ place }) => place.path + place.query),
    keys: () => open.map(({ key }) => key),
  }
}

test('a chat keeps its screen while others are opened above it, or in its place', () => {
  const browser = openBrowser('/chat/1')
  const [chat] = browser.keys()
  browser.setParams({ panel: 'people' })
  browser.replace('/chat/[id]', { id: '2' })
  browser.push('/projects/create')
  expect(browser.screens()).toEqual(['/chat/2', '/projects/create'])

  browser.back()
  expect(browser.screens()).toEqual(['/chat/2'])
  expect(browser.keys()).toEqual([chat])

  // The router tells of this as `back` too: 0 − 1 gives −1 steps, which closes nothing and asks
  // nobody.
  browser.forward()
  expect(browser.screens()).toEqual(['/projects/create'])
})

test('whoever is led back to the tabs finds them as they were, and nothing above them', () => {
  const browser = openBrowser('/settings')
  const [tabs] = browser.keys()
  browser.push('/chat/[id]', { id: '1' })
  browser.push('/projects/7')
  // Travels two entries back to `/settings` and replaces it there; both are tabs, hence the same
  // key.
  browser.startOver('/chats')
  expect(browser.screens()).toEqual(['/chats'])
  expect(browser.keys()).toEqual([tabs])
  expect(browser.canGoBack()).toBe(false)
})

test('the way back to an open screen closes what lies above it, unless that wants to stay', async () => {
  const browser = openBrowser('/chat/1')
  browser.push('/projects/7')
  let mayLeave = false
  // A timer fires after the pending promise callbacks, so the guard's answer has taken effect by
  // then.
  const answered = () => new Promise((resolve) => setTimeout(resolve))
  const covered = browser.guard(browser.place().key, async () => mayLeave)
  browser.push('/projects/create')
  // Another screen is in front, so the router keeps the guard.
  covered() // its effects end, its words don't
  const all = browser.screens()

  expect(browser.backTo('/chat/[id]', { id: '2' })).toBe(false)
  // True means that the screen was found, two steps down, not that the guard let anyone through.
  expect(browser.backTo('/chat/[id]', { id: '1' })).toBe(true)
  await answered()
  expect(browser.screens()).toEqual(all)
  // The first way back closes `/projects/create`. The second has reached `/chat/1` before the
  // router can ask, so it travels forward again, and the refusal leaves two screens.
  browser.backward() // nobody guards the uppermost one
  browser.backward()
  await answered()
  expect(browser.screens()).toEqual(all.slice(0, 2))

  mayLeave = true
  browser.backTo('/chat/[id]', { id: '1', panel: 'chats' })
  await answered()
  expect(browser.screens()).toEqual(['/chat/1?panel=chats'])
})

test('a screen that is open already is not opened again; below the first one lie the chats', () => {
  const browser = openBrowser('/projects/7')
  browser.navigate('/projects/[projectId]', { projectId: '7' })
  expect(browser.canGoBack()).toBe(false)
  // Nothing lies below, so `/chats` replaces the entry and there is still no way back.
  browser.back()
  expect(browser.screens()).toEqual(['/chats'])
  browser.navigate('/(tabs)/settings')
  expect(browser.canGoBack()).toBe(true)
})

// `/roomservice` begins with the same letters as `/rooms`, yet must not count as part of it.
test.each([
  ['/agents', true],
  ['/rooms/1/brain', true],
  ['/oauth/callback', true],
  ['/new-group', false],
  ['/roomservice', false],
])('%s belongs to the AI platform: %s', (path, belongs) => expect(isAiPlatformPath(path)).toBe(belongs))
