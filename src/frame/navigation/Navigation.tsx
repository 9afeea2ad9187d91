import {
  createContext,
  startTransition,
  useContext,
  useLayoutEffect,
  useMemo,
  useState,
  type ReactNode,
} from 'react'
import { Router, useLocation, useParams } from 'react-router'
import type { UNSAFE_createBrowserHistory as createBrowserHistory } from 'react-router'
import { hrefOf, type Params } from './href.ts'

type History = ReturnType<typeof createBrowserHistory>

export type AppRouter = ReturnType<typeof createRouter>

/** The verbs of navigation. They stay the same for the page's whole life, so anything may hold on to them. */
export function createRouter(history: History) {
  const current = () => history.location.pathname + history.location.search
  const isFirst = () => {
    const state: { idx?: number } | null = window.history.state
    return !state?.idx
  }

  return {
    history,
    /** Opens a screen above the current one. */
    push: (target: string, params?: Params) => history.push(hrefOf(target, params)),
    /** Like `push`, unless that screen is the current one. */
    navigate(target: string, params?: Params) {
      const href = hrefOf(target, params)
      if (href !== current()) history.push(href)
    },
    /** Opens a screen in place of the current one. */
    replace(target: string, params?: Params) {
      const href = hrefOf(target, params)
      if (href !== current()) history.replace(href)
    },
    /** Changes parameters of the current screen, which stays. */
    setParams(params: Params) {
      const { pathname, search } = history.location
      const query = new URLSearchParams(search)
      for (const [name, value] of Object.entries(params)) {
        if (value === undefined) query.delete(name)
        else query.set(name, value)
      }
      const href = pathname + (query.size ? `?${query}` : '')
      if (href !== current()) history.replace(href)
    },
    canGoBack: () => !isFirst(),
    /** To the screen below; from the first one, which has none, to the chats. */
    back() {
      if (isFirst()) history.replace('/chats')
      else history.go(-1)
    },
  }
}

const RouterContext = createContext<AppRouter | null>(null)

export function Navigation({ router, children }: { router: AppRouter; children: ReactNode }) {
  const { history } = router
  const [at, setAt] = useState({ action: history.action, location: history.location })
  useLayoutEffect(
    // A screen that has yet to be loaded doesn't leave an empty window meanwhile.
    () => history.listen(({ action, location }) => startTransition(() => setAt({ action, location }))),
    [history],
  )
  return (
    <RouterContext value={router}>
      <Router location={at.location} navigationType={at.action} navigator={history}>
        {children}
      </Router>
    </RouterContext>
  )
}

export function useRouter(): AppRouter {
  const router = useContext(RouterContext)
  if (!router) throw new Error('useRouter must be used inside Navigation')
  return router
}

/** The path of the screen that asks: a screen below another one keeps its own. */
export const usePath = () => useLocation().pathname

/** The parameters of the screen that asks, from its path and its query. */
export function useScreenParams(): Params {
  const inPath = useParams()
  const { search } = useLocation()
  return useMemo(() => ({ ...Object.fromEntries(new URLSearchParams(search)), ...inPath }), [inPath, search])
}
