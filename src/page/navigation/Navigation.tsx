import {
  createContext,
  startTransition,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useState,
  type ReactNode,
} from 'react'
import type { Params } from './href.ts'
import type { AppRouter, MayLeave, Place, Step } from './router.ts'
import type { RouteTable } from './routeTable.tsx'

const RouterContext = createContext<AppRouter | null>(null)
/** The last one is where somebody is. Those before are for whoever hasn't drawn them yet: steps come in quick succession. */
const StepsContext = createContext<readonly Taken[] | null>(null)
const ScreenContext = createContext<{ place: Place; params: Params } | null>(null)

const REMEMBERED = 20

export type Taken = { place: Place; step: Step }

type Props = { router: AppRouter; table: RouteTable; children: ReactNode }

export function Navigation({ router, table, children }: Props) {
  const [steps, setSteps] = useState<readonly Taken[]>(() => [{ place: router.place(), step: 'push' }])
  useLayoutEffect(() => {
    const screenOf = ({ path }: Place) => table.find(path)?.Screen
    let shown = router.place()
    return router.subscribe((place, step) => {
      const show = () => setSteps((taken) => [...taken, { place, step }].slice(-REMEMBERED))
      const staysOnScreen = step === 'replace' && screenOf(place) === screenOf(shown)
      shown = place
      // A screen that has yet to be loaded doesn't leave an empty window meanwhile.
      if (staysOnScreen) show()
      else startTransition(show)
    })
  }, [router, table])
  return (
    <RouterContext value={router}>
      <StepsContext value={steps}>{children}</StepsContext>
    </RouterContext>
  )
}

function known<T>(value: T | null): T {
  if (!value) throw new Error('Navigation is missing')
  return value
}

export const useRouter = (): AppRouter => known(useContext(RouterContext))
export const useSteps = () => known(useContext(StepsContext))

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
  const steps = useSteps()
  return (useContext(ScreenContext) ?? steps.at(-1)!).place.path
}

/** The parameters of the screen that asks, from its path and its query. */
export function useScreenParams(): Params {
  const { place, params } = known(useContext(ScreenContext))
  return useMemo(
    () => ({ ...Object.fromEntries(new URLSearchParams(place.query)), ...params }),
    [place.query, params],
  )
}

/** Tells whether the screen around it is still the one that somebody sees: an answer may come after they have gone on. */
export function useIsInFront(): () => boolean {
  const router = useRouter()
  const { key } = known(useContext(ScreenContext)).place
  return () => router.place().key === key
}

/**
 * Asks before the screen around it is closed, be it from above it: for words that nobody has saved and actions that
 * must not be cut off. False keeps the screen open. A sign-out asks nobody.
 */
export function useLeaveGuard(mayLeave: MayLeave) {
  const router = useRouter()
  const { key } = known(useContext(ScreenContext)).place
  const ask = useEffectEvent(mayLeave)
  useEffect(() => router.guard(key, (way) => ask(way)), [router, key])
}

/** Sends whoever gets here to another screen. */
export function Redirect({ to }: { to: string }) {
  const router = useRouter()
  useEffect(() => router.replace(to), [router, to])
  return null
}
