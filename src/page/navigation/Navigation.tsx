import {
  createContext,
  startTransition,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
  type ReactNode,
} from 'react'
import type { Params } from './href.ts'
import type { AppRouter, Place, Step } from './router.ts'

const RouterContext = createContext<AppRouter | null>(null)
const CurrentContext = createContext<{ place: Place; step: Step } | null>(null)
const ScreenContext = createContext<{ place: Place; params: Params } | null>(null)

export function Navigation({ router, children }: { router: AppRouter; children: ReactNode }) {
  const [current, setCurrent] = useState({ place: router.place(), step: 'push' as Step })
  useLayoutEffect(() => {
    let shown = router.place()
    return router.subscribe((place, step) => {
      const show = () => setCurrent({ place, step })
      const staysOnScreen = step === 'replace' && screenOf(place) === screenOf(shown)
      shown = place
      // A screen that has yet to be loaded doesn't leave an empty window meanwhile.
      if (staysOnScreen) show()
      else startTransition(show)
    })
  }, [router])
  return (
    <RouterContext value={router}>
      <CurrentContext value={current}>{children}</CurrentContext>
    </RouterContext>
  )
}

/** The first word of a path names the screen, as in `/chat/…`; enough to know that it is loaded. */
const screenOf = ({ path }: Place) => path.split('/')[1]

function known<T>(value: T | null): T {
  if (!value) throw new Error('Navigation is missing')
  return value
}

export const useRouter = (): AppRouter => known(useContext(RouterContext))
export const useCurrentStep = () => known(useContext(CurrentContext))

/** A screen keeps its own path and parameters while it lies below another one. */
export function ScreenPlace({
  place,
  params,
  children,
}: {
  place: Place
  params: Params
  children: ReactNode
}) {
  const value = useMemo(() => ({ place, params }), [place, params])
  return <ScreenContext value={value}>{children}</ScreenContext>
}

/** The path of the screen that asks; outside of screens, the current one. */
export function usePath(): string {
  const current = useCurrentStep()
  return (useContext(ScreenContext) ?? current).place.path
}

/** The parameters of the screen that asks, from its path and its query. */
export function useScreenParams(): Params {
  const { place, params } = known(useContext(ScreenContext))
  return useMemo(
    () => ({ ...Object.fromEntries(new URLSearchParams(place.query)), ...params }),
    [place.query, params],
  )
}

/** Sends whoever gets here to another screen. */
export function Redirect({ to }: { to: string }) {
  const router = useRouter()
  useEffect(() => router.replace(to), [router, to])
  return null
}
