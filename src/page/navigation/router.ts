import { hrefOf, type Params } from './href.ts'

/** Where somebody is; every visit has a key of its own. */
export type Place = { path: string; query: string; key: string }
export type Step = 'push' | 'replace' | 'back'

/** What the browser keeps with each entry of its history: its own key, and what lies below it, the first one first. */
type Entry = { key: string; below: readonly { key: string; path: string }[] }

/** Somebody takes one step back, or has chosen where to go. */
type Way = 'back' | 'elsewhere'
/** False keeps the screen open. */
export type MayLeave = (way: Way) => boolean | Promise<boolean>

type Browser = {
  history: Pick<History, 'state' | 'pushState' | 'replaceState' | 'go'>
  location: Pick<Location, 'pathname' | 'search'>
  addEventListener: (event: 'popstate', listener: () => void) => void
}

export type AppRouter = ReturnType<typeof createRouter>

/** The verbs of navigation. They stay the same for the page's whole life, so anything may hold on to them. */
export function createRouter({ history, location, addEventListener }: Browser) {
  const listeners = new Set<(place: Place, step: Step) => void>()
  const guards = new Set<{ key: string; mayLeave: MayLeave }>()
  const entry = (): Entry => history.state ?? { key: 'first', below: [] }
  const place = (): Place => ({ path: location.pathname, query: location.search, key: entry().key })
  const href = () => location.pathname + location.search
  const keysOf = ({ key, below }: Entry) => [...below.map((screen) => screen.key), key]

  let here = entry()
  /** What follows the way back that the browser is on; without one, somebody used the browser's own. */
  let arrived: (() => void) | undefined
  const waiting: (() => void)[] = []

  function tell(step: Step) {
    here = entry()
    const open = keysOf(here)
    for (const guard of guards) if (!open.includes(guard.key)) guards.delete(guard)
    listeners.forEach((listener) => listener(place(), step))
  }

  addEventListener('popstate', () => {
    const then = arrived
    arrived = undefined
    if (then) then()
    else goneBack()
    while (!arrived && waiting.length) waiting.shift()!()
  })

  function goneBack() {
    const steps = here.below.length - entry().below.length
    const closing = steps > 0 ? keysOf(here).slice(-steps) : []
    if (!isGuarded(closing)) return tell('back')
    // The browser has left already: back to where the question can be asked.
    travel(steps, () => leave(closing, () => travel(-steps, () => tell('back')), 'back'))
  }

  /** The browser takes its time for a way back: what is asked for meanwhile begins from there. */
  function travel(steps: number, then: () => void) {
    arrived = then
    history.go(steps)
  }
  function inTurn(verb: () => void) {
    if (arrived) waiting.push(verb)
    else verb()
  }

  const isGuarded = (closing: readonly string[]) => [...guards].some(({ key }) => closing.includes(key))

  /** Asks what guards these screens, the last one first; goes at once when there is nothing to ask. */
  function leave(closing: readonly string[], then: () => void, way: Way = 'elsewhere') {
    if (!isGuarded(closing)) return then()
    const from = entry().key
    const ask = async () => {
      for (const { key, mayLeave } of [...guards].toReversed())
        if (closing.includes(key) && !(await mayLeave(way))) return
      if (entry().key === from) then()
    }
    void ask()
  }

  const isHere = (to: string) => to.split('?')[0] === location.pathname

  function go(to: string, step: 'push' | 'replace') {
    const { key, below } = entry()
    const state = { key: step === 'replace' && isHere(to) ? key : crypto.randomUUID(), below }
    if (step === 'replace') history.replaceState(state, '', to)
    else history.pushState({ ...state, below: [...below, { key, path: location.pathname }] }, '', to)
    tell(step)
  }

  function replace(to: string) {
    if (to !== href()) leave(isHere(to) ? [] : [here.key], () => go(to, 'replace'))
  }
  function setParams(params: Params) {
    const query = new URLSearchParams(location.search)
    for (const [name, value] of Object.entries(params)) {
      if (value === undefined) query.delete(name)
      else query.set(name, value)
    }
    replace(location.pathname + (query.size ? `?${query}` : ''))
  }

  return {
    place,
    /** Opens a screen above the current one. */
    push: (target: string, params?: Params) => inTurn(() => go(hrefOf(target, params), 'push')),
    /** Like `push`, unless that screen is the current one. */
    navigate: (target: string, params?: Params) =>
      inTurn(() => {
        const to = hrefOf(target, params)
        if (to !== href()) go(to, 'push')
      }),
    /** Opens a screen in place of the current one. */
    replace: (target: string, params?: Params) => inTurn(() => replace(hrefOf(target, params))),
    /** Changes parameters of the current screen, which stays. */
    setParams: (params: Params) => inTurn(() => setParams(params)),
    canGoBack: () => entry().below.length > 0,
    /** To the screen below; from the first one, which has none, to the chats. */
    back: () =>
      inTurn(() =>
        leave(
          [here.key],
          () => {
            if (here.below.length) travel(-1, () => tell('back'))
            else go('/chats', 'replace')
          },
          'back',
        ),
      ),
    /** Back to a screen that is open already, closing what lies above it. False when there is none. */
    backTo(target: string, params?: Params): boolean {
      const [path, query] = hrefOf(target, params).split('?')
      const steps = [...here.below.map((screen) => screen.path), location.pathname].toReversed().indexOf(path)
      const change = () => setParams(Object.fromEntries(new URLSearchParams(query)))
      if (!steps) inTurn(change)
      if (steps > 0)
        inTurn(() =>
          leave(keysOf(here).slice(-steps), () =>
            travel(-steps, () => {
              tell('back')
              change()
            }),
          ),
        )
      return steps >= 0
    },
    /** Leaves all that is open without asking, so that no way leads back there. */
    startOver: (target: string) =>
      inTurn(() => {
        const open = () => go(hrefOf(target), 'replace')
        if (here.below.length) travel(-here.below.length, open)
        else open()
      }),
    /** Has `mayLeave` asked before the screen with this key is closed, also while others lie above it. */
    guard(key: string, mayLeave: MayLeave) {
      const guard = { key, mayLeave }
      guards.add(guard)
      // A covered screen's effects end, yet its words are still there.
      return () => {
        if (here.key === key) guards.delete(guard)
      }
    },
    subscribe(listener: (place: Place, step: Step) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
