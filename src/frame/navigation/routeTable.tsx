import { lazy, type ComponentType } from 'react'
import { matchRoutes, Navigate, type Location, type RouteObject } from 'react-router'

export type LoadScreen = () => Promise<{ default: ComponentType }>

export type RouteTable = {
  routes: RouteObject[]
  /** The entry of the stack that shows an address; all tabs share one. */
  screenAt: (location: Pick<Location, 'pathname'>) => string
}

/**
 * One route for each file: `chat/[id].tsx` shows `/chat/…`, a folder in brackets groups its screens under its
 * `_layout.tsx` without showing in the address.
 */
export function createRouteTable(files: Record<string, LoadScreen>): RouteTable {
  const groups = new Map<string, RouteObject>()
  const routes: RouteObject[] = []

  for (const [file, load] of Object.entries(files)) {
    const Screen = lazy(load)
    const id = file.replace(/\.tsx$/, '')
    const group = /^\([^/]+\)(?=\/)/.exec(id)?.[0]
    if (group && id === `${group}/_layout`) {
      Object.assign(groupRoute(group), { element: <Screen /> })
      continue
    }
    const siblings = group ? (groupRoute(group).children ??= []) : routes
    siblings.push({ id, path: pathOf(id), element: <Screen /> })
  }
  routes.push({ id: 'elsewhere', path: '*', element: <Navigate to="/" replace /> })

  function groupRoute(id: string) {
    let route = groups.get(id)
    if (!route) {
      route = { id, children: [] }
      groups.set(id, route)
      routes.push(route)
    }
    return route
  }

  return {
    routes,
    screenAt: (location) => matchRoutes(routes, location)?.[0]?.route.id ?? 'elsewhere',
  }
}

function pathOf(id: string): string {
  const parts = id
    .split('/')
    .filter((part) => !part.startsWith('('))
    .map((part) => part.replace(/^\[(.+)\]$/, ':$1'))
  if (parts.at(-1) === 'index') parts.pop()
  return `/${parts.join('/')}`
}
