import { lazy, useState, type ComponentType, type ReactNode } from 'react'
import type { Params } from './href.ts'

export type LoadScreen = () => Promise<{ default: ComponentType<{ children?: ReactNode }> }>

type Screen = ComponentType<{ children?: ReactNode }>

export type Route = {
  /** The entry of the stack that shows it; all tabs share one. */
  stack: string
  /** Fetches the screen's code ahead of its first drawing. */
  load: () => Promise<unknown>
  Screen: Screen
  /** Stands around the screens of its folder. */
  Layout: Screen | undefined
}

export type RouteTable = {
  /** Undefined when there is no such address. */
  find: (path: string) => (Route & { params: Params }) | undefined
}

/**
 * One route for each file: `chat/[id].tsx` shows `/chat/…`, a folder in brackets groups its screens under its
 * `_layout.tsx` without showing in the address.
 */
export function createRouteTable(files: Record<string, LoadScreen>): RouteTable {
  const layouts = new Map<string, ReturnType<typeof loadedOnDemand>>()
  const routes: (Route & { parts: string[] })[] = []

  for (const [file, load] of Object.entries(files)) {
    const id = file.replace(/\.tsx$/, '')
    const group = /^\([^/]+\)(?=\/)/.exec(id)?.[0]
    const screen = loadedOnDemand(load)
    if (group && id === `${group}/_layout`) layouts.set(group, screen)
    else routes.push({ stack: group ?? id, parts: partsOf(id), ...screen, Layout: undefined })
  }
  for (const route of routes) {
    const layout = layouts.get(route.stack)
    const { load } = route
    if (layout)
      Object.assign(route, { Layout: layout.Screen, load: () => Promise.all([layout.load(), load()]) })
  }
  // A name comes before a parameter: `projects/create` is no project.
  routes.sort((a, b) => (a.parts.map(rank).join('') < b.parts.map(rank).join('') ? -1 : 1))

  return {
    find(path) {
      const steps = path.split('/').filter(Boolean)
      for (const { parts, ...route } of routes) {
        const params = match(parts, steps)
        if (params) return { ...route, params }
      }
      return undefined
    },
  }
}

/**
 * Code that is there already is drawn at once. `lazy` alone would leave the window empty for a moment even then, and
 * React shows nothing new for a third of a second after that.
 */
function loadedOnDemand(loadScreen: LoadScreen) {
  let loaded: Screen | undefined
  const load = async () => {
    const module = await loadScreen()
    loaded = module.default
    return module
  }
  const Later = lazy(load)
  function Screen(props: { children?: ReactNode }) {
    const [Shown] = useState<Screen>(() => loaded ?? Later) // the same for as long as it is on the screen
    return <Shown {...props} />
  }
  return { load, Screen }
}

const parameter = /^\[(.+)\]$/
const rank = (part: string) => (parameter.test(part) ? 1 : 0)

function partsOf(id: string): string[] {
  const parts = id.split('/').filter((part) => !part.startsWith('('))
  return parts.at(-1) === 'index' ? parts.slice(0, -1) : parts
}

function match(parts: string[], steps: string[]): Params | undefined {
  if (parts.length !== steps.length) return undefined
  const params: Record<string, string> = {}
  for (const [index, part] of parts.entries()) {
    const name = parameter.exec(part)?.[1]
    if (name) params[name] = decoded(steps[index])
    else if (part !== steps[index]) return undefined
  }
  return params
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // somebody typed a lone "%"
  }
}
