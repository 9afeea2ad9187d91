// How values travel between the page and the layer: one JSON text, with byte arrays beside it.
// The page gets these functions as text, so each may only use its own arguments and the others of this file.

export type Leaf = { path: string[]; value: unknown }
/** Where something belongs that JSON has no word for: `undefined`, or the byte array of that name. */
export type Place = { path: string[]; block?: string }

/** Nested lists and records without the leaves that `picks` names; those are added to `leaves`. */
export function takeOut(value: unknown, picks: (value: unknown) => boolean, leaves: Leaf[]): unknown {
  if (picks(value)) {
    leaves.push({ path: [], value })
    return null
  }
  if (typeof value !== 'object' || value === null) return value
  const kind = Object.getPrototypeOf(value)
  const isRecord = kind === null || Object.getPrototypeOf(kind) === null
  if (!isRecord && !Array.isArray(value)) return value
  let copy: Record<string, unknown> | undefined
  for (const [key, member] of Object.entries(value)) {
    const before = leaves.length
    const rest = takeOut(member, picks, leaves)
    if (leaves.length === before) continue
    copy ??= (isRecord ? { ...value } : [...(value as unknown[])]) as Record<string, unknown>
    copy[key] = rest
    for (let i = before; i < leaves.length; i++) leaves[i].path.unshift(key)
  }
  return copy ?? value
}

/** The opposite of `takeOut`. */
export function putBack(value: unknown, leaves: Leaf[]): unknown {
  for (const { path, value: leaf } of leaves) {
    if (path.length === 0) return leaf
    let owner = value as Record<string, unknown>
    for (const key of path.slice(0, -1)) owner = owner[key] as Record<string, unknown>
    owner[path.at(-1)!] = leaf
  }
  return value
}

/** The text of a value. `ship` sends a byte array on its own way and says by which name it will be known. */
export function pack(value: unknown, ship: (bytes: Uint8Array<ArrayBuffer>) => string): string {
  const leaves: Leaf[] = []
  const rest = takeOut(
    value,
    (part) => {
      if (part === undefined || part instanceof Uint8Array) return true
      const kind = typeof part === 'object' && part !== null && Object.getPrototypeOf(part)
      const strange = kind && !Array.isArray(part) && Object.getPrototypeOf(kind) !== null
      if (strange || typeof part === 'function' || typeof part === 'symbol' || typeof part === 'bigint')
        throw new TypeError('Only plain records, lists, texts, numbers and byte arrays can be sent.')
      return false
    },
    leaves,
  )
  const places = leaves.map(({ path, value: leaf }): Place => {
    return leaf === undefined ? { path } : { path, block: ship(leaf as Uint8Array<ArrayBuffer>) }
  })
  return JSON.stringify([rest, places])
}
