import { hrefOf, type Params } from './href.ts'

/** Where somebody is; every visit has a key of its own. */
export type Place = { path: string; query: string; key: string }
export type Step = 'push' | 'replace' | 'back'

/** What the browser keeps with each entry of its history. */
type Entry = { key: string; depth: number }

type Browser = {
  history: Pick<History, 'state' | 'pushState' | 'replaceState' | 'go'>
  location: Pick<Location, 'pathname' | 'search'>
  addEventListener: (event: 'popstate', listener: () => void) => void
}

export type AppRouter = ReturnType<typeof createRouter>

/** The verbs of navigation. They stay the same for the page's whole life, so anything may hold on to them. */
export function createRouter({ history, location, addEventListener }: Browser) {
  const listeners = new Set<(place: Place, step: Step) => void>()
  const entry = (): Entry => history.state ?? { key: 'first', depth: 0 }
  const place = (): Place => ({ path: location.pathname, query: location.search, key: entry().key })
  const href = () => location.pathname + location.search
  const tell = (step: Step) => listeners.forEach((listener) => listener(place(), step))

  let fresh: string | undefined
  addEventListener('popstate', () => {
    if (fresh === undefined) return tell('back')
    go(fresh, 'replace')
    fresh = undefined
  })

  function go(to: string, step: 'push' | 'replace') {
    const { depth } = entry()
    const key = crypto.randomUUID()
    if (step === 'push') history.pushState({ key, depth: depth + 1 }, '', to)
    else history.replaceState({ key, depth }, '', to)
    tell(step)
  }
  const goUnlessThere = (to: string, step: 'push' | 'replace') => {
    if (to !== href()) go(to, step)
  }

  return {
    place,
    /** Opens a screen above the current one. */
    push: (target: string, params?: Params) => go(hrefOf(target, params), 'push'),
    /** Like `push`, unless that screen is the current one. */
    navigate: (target: string, params?: Params) => goUnlessThere(hrefOf(target, params), 'push'),
    /** Opens a screen in place of the current one. */
    replace: (target: string, params?: Params) => goUnlessThere(hrefOf(target, params), 'replace'),
    /** Changes parameters of the current screen, which stays. */
    setParams(params: Params) {
      const query = new URLSearchParams(location.search)
      for (const [name, value] of Object.entries(params)) {
        if (value === undefined) query.delete(name)
        else query.set(name, value)
      }
      goUnlessThere(location.pathname + (query.size ? `?${query}` : ''), 'replace')
    },
    canGoBack: () => entry().depth > 0,
    /** To the screen below; from the first one, which has none, to the chats. */
    back() {
      if (entry().depth > 0) history.go(-1)
      else go('/chats', 'replace')
    },
    /** Leaves all that is open, so that no way leads back there. */
    startOver(target: string) {
      const { depth } = entry()
      if (!depth) return go(hrefOf(target), 'replace')
      fresh = hrefOf(target)
      history.go(-depth)
    },
    subscribe(listener: (place: Place, step: Step) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
