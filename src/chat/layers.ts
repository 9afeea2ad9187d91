// What lies over the messages of an open chat, and what gives way to what. Each layer keeps its own state and knows
// none of the others.

type Name = 'viewer' | 'sheet' | 'menu' | 'panel' | 'selection' | 'search' | 'banner'
type Layer = { isOpen(): boolean; close(): void }

const givesWayTo: Record<Name, readonly Name[]> = {
  viewer: ['menu', 'sheet'],
  sheet: ['menu', 'panel'],
  menu: [],
  panel: ['menu', 'search', 'selection'],
  selection: ['menu', 'search', 'panel'],
  search: ['menu', 'selection', 'panel'],
  banner: ['menu'],
}

/** The order in which "back" takes them away. */
const wayBack: readonly Name[] = ['viewer', 'sheet', 'menu', 'panel', 'search', 'selection', 'banner']

export type Layers = ReturnType<typeof createLayers>

export function createLayers() {
  const layers = new Map<Name, Layer>()
  return {
    add: (name: Name, layer: Layer) => void layers.set(name, layer),

    /** To be called before a layer opens. */
    makeWayFor(name: Name) {
      for (const other of givesWayTo[name]) layers.get(other)?.close()
    },

    /** Closes one layer. False when none is open: then "back" means leaving the chat. */
    back(): boolean {
      const open = wayBack.map((name) => layers.get(name)).find((layer) => layer?.isOpen())
      open?.close()
      return !!open
    },
  }
}
