import { Activity, memo, Suspense, useEffect, useMemo, useRef, useState, type ReactNode } from 'react'
import { Redirect, ScreenPlace, useSteps, type Taken } from './Navigation.tsx'
import type { Place } from './router.ts'
import type { RouteTable } from './routeTable.tsx'
import { ScreenBoundary } from './ScreenBoundary.tsx'
import css from './ScreenStack.module.css'
import { followStep, type OpenScreen } from './screenStack.ts'

/**
 * Shows the current screen and keeps those below it as they were: drafts, open panels and places in a list are
 * there when one comes back. A covered screen learns of it by its effects, which end then and start again when it
 * is on top once more.
 */
export function ScreenStack({ table }: { table: RouteTable }) {
  const steps = useSteps()
  const [followed, setFollowed] = useState<{ last?: Taken; open: readonly OpenScreen[] }>({ open: [] })

  let { open } = followed
  const last = steps.at(-1)!
  if (followed.last !== last) {
    const missed = followed.last ? steps.slice(steps.indexOf(followed.last) + 1) : [last]
    for (const { place, step } of missed)
      open = followStep(open, place, step, (path) => table.find(path)?.stack ?? 'nowhere')
    setFollowed({ last, open })
  }

  return (
    <Suspense>
      {open.map((screen, index) => (
        <Activity key={screen.key} mode={index === open.length - 1 ? 'visible' : 'hidden'}>
          <Layer>
            <ScreenBoundary>
              <ScreenAt place={screen.place} table={table} />
            </ScreenBoundary>
          </Layer>
        </Activity>
      ))}
    </Suspense>
  )
}

/** Whoever comes back goes on with their keyboard where they left, unless the screen knows better. */
function Layer({ children }: { children: ReactNode }) {
  const layer = useRef<HTMLDivElement>(null)
  const focused = useRef<HTMLElement>(undefined)

  useEffect(() => {
    const element = layer.current!
    if (!element.contains(document.activeElement)) focused.current?.focus({ preventScroll: true })
    const remember = ({ target }: FocusEvent) => void (focused.current = target as HTMLElement)
    element.addEventListener('focusin', remember)
    return () => element.removeEventListener('focusin', remember)
  }, [])

  return (
    <div ref={layer} className={css.screen}>
      {children}
    </div>
  )
}

const ScreenAt = memo(function ScreenAt({ place, table }: { place: Place; table: RouteTable }) {
  const route = useMemo(() => table.find(place.path), [table, place.path])
  if (!route) return <Redirect to="/" />
  const { Screen, Layout, params } = route
  return (
    <ScreenPlace place={place} params={params}>
      {Layout ? (
        <Layout>
          <Screen />
        </Layout>
      ) : (
        <Screen />
      )}
    </ScreenPlace>
  )
})
