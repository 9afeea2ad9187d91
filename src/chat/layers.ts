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
  const layers: (Layer & { name: Name })[] = []
  return {
    /** Several may share a name, as all sheets do. */
    add: (name: Name, layer: Layer) => void layers.push({ name, ...layer }),

    /** To be called before a layer opens. */
    makeWayFor(name: Name) {
      for (const layer of layers) if (givesWayTo[name].includes(layer.name)) layer.close()
    },

    /** Closes one layer. False when none is open: then "back" means leaving the chat. */
    back(): boolean {
      const open = wayBack
        .flatMap((name) => layers.filter((layer) => layer.name === name))
        .find((layer) => layer.isOpen())
      open?.close()
      return !!open
    },
  }
}
