// How values travel between the page and the layer: plain JSON, with byte arrays behind it as they are.
// The page gets these functions as text, so each may only use its own arguments and the others of this file.

export type Leaf = { path: (string | number)[]; value: unknown }

/** A copy of nested lists and records without the leaves that `picks` names; those are added to `leaves`. */
export function takeOut(value: unknown, picks: (value: unknown) => boolean, leaves: Leaf[]): unknown {
  if (picks(value)) {
    leaves.push({ path: [], value })
    return null
  }
  const inside = (key: string | number, member: unknown) => {
    const before = leaves.length
    const rest = takeOut(member, picks, leaves)
    for (let i = before; i < leaves.length; i++) leaves[i]!.path.unshift(key)
    return rest
  }
  if (Array.isArray(value)) return value.map((member, index) => inside(index, member))
  if (typeof value !== 'object' || value === null) return value
  const kind = Object.getPrototypeOf(value)
  if (kind !== null && Object.getPrototypeOf(kind) !== null) return value // no plain record
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, inside(key, member)]))
}

/** The opposite of `takeOut`. */
export function putBack(value: any, leaves: Leaf[]): any {
  for (const { path, value: leaf } of leaves) {
    if (path.length === 0) return leaf
    let owner = value
    for (const key of path.slice(0, -1)) owner = owner[key]
    owner[path.at(-1)!] = leaf
  }
  return value
}

/** JSON text, or, when there are byte arrays: the length of the JSON text (4 bytes), that text, the bytes. */
export function pack(value: unknown): string | Uint8Array<ArrayBuffer> {
  const leaves: Leaf[] = []
  const rest = takeOut(
    value,
    (part) => {
      if (part === undefined || part instanceof ArrayBuffer || ArrayBuffer.isView(part)) return true
      const kind = typeof part === 'object' && part !== null && Object.getPrototypeOf(part)
      const strange = kind && !Array.isArray(part) && Object.getPrototypeOf(kind) !== null
      if (strange || typeof part === 'function' || typeof part === 'symbol' || typeof part === 'bigint')
        throw new TypeError('Only plain records, lists, texts, numbers and byte arrays can be sent.')
      return false
    },
    leaves,
  )
  const blocks: Uint8Array[] = []
  const places = leaves.map(({ path, value: leaf }) => {
    if (leaf === undefined) return { path }
    const view = leaf as ArrayBufferView
    const block = ArrayBuffer.isView(view)
      ? new Uint8Array(view.buffer, view.byteOffset, view.byteLength)
      : new Uint8Array(leaf as ArrayBuffer)
    blocks.push(block)
    return { path, size: block.length }
  })
  const text = JSON.stringify([rest, places])
  if (blocks.length === 0) return text

  const head = new TextEncoder().encode(text)
  const packed = new Uint8Array(blocks.reduce((sum, block) => sum + block.length, 4 + head.length))
  new DataView(packed.buffer).setUint32(0, head.length)
  packed.set(head, 4)
  let at = 4 + head.length
  for (const block of blocks) {
    packed.set(block, at)
    at += block.length
  }
  return packed
}

export function unpack(packed: string | Uint8Array): any {
  let text = packed as string
  let at = 0
  if (typeof packed !== 'string') {
    at = 4 + new DataView(packed.buffer, packed.byteOffset).getUint32(0)
    text = new TextDecoder().decode(packed.subarray(4, at))
  }
  const [rest, places] = JSON.parse(text) as [unknown, { path: Leaf['path']; size?: number }[]]
  const leaves = places.map(({ path, size }) => {
    if (size === undefined) return { path, value: undefined }
    // A copy of its own, so that whoever gets it may hand its memory on to a worker.
    const value = new Uint8Array((packed as Uint8Array).subarray(at, at + size))
    at += size
    return { path, value }
  })
  return putBack(rest, leaves)
}
