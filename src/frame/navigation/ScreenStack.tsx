import { Activity, Suspense, useState } from 'react'
import { useLocation, useNavigationType, useRoutes, type Location, type RouteObject } from 'react-router'
import type { RouteTable } from './routeTable.tsx'
import css from './ScreenStack.module.css'
import { followNavigation, type OpenScreen } from './screenStack.ts'

/**
 * Shows the current screen and keeps those below it as they were: drafts, open panels and places in a list are
 * there when one comes back. A covered screen learns of it by its effects, which end then and start again when it
 * is on top once more.
 */
export function ScreenStack({ table }: { table: RouteTable }) {
  const location = useLocation()
  const action = useNavigationType()
  const [followed, setFollowed] = useState<{ at?: Location; stack: readonly OpenScreen[] }>({ stack: [] })

  let { stack } = followed
  if (followed.at !== location) {
    stack = followNavigation(stack, location, action, table.screenAt)
    setFollowed({ at: location, stack })
  }

  return (
    <Suspense>
      {stack.map((open, index) => (
        <Activity key={open.key} mode={index === stack.length - 1 ? 'visible' : 'hidden'}>
          <div className={css.screen}>
            <Screen routes={table.routes} location={open.location} />
          </div>
        </Activity>
      ))}
    </Suspense>
  )
}

const Screen = ({ routes, location }: { routes: RouteObject[]; location: Location }) =>
  useRoutes(routes, location)
