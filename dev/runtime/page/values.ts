// How values travel between the page and the layer: one JSON text, with byte arrays and very long texts as parcels of their own.
// The page gets these functions as text, so each may only use its own arguments and the others of this file.

export type Parcel = Uint8Array<ArrayBuffer> | string
export type Leaf = { path: string[]; value: unknown }
/** Where something belongs that JSON has no word for: `undefined`, or the byte array in that parcel. */
type Place = { path: string[]; parcel?: string }

/** Nested lists and records without the leaves that `picks` names; those are added to `leaves`. */
export function takeOut(value: unknown, picks: (value: unknown) => boolean, leaves: Leaf[]): unknown {
  if (typeof value === 'string' || typeof value === 'number' || value === null) return value // nearly all there is
  if (picks(value)) {
    leaves.push({ path: [], value })
    return null
  }
  if (typeof value !== 'object') return value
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

/** The text that stands for a value. `send` sends a parcel ahead and says its name. */
export function pack(value: unknown, send: (parcel: Parcel) => string): string {
  const leaves: Leaf[] = []
  const special = (part: unknown) => {
    if (part === undefined || part instanceof Uint8Array) return true
    const kind: unknown = typeof part === 'object' && Object.getPrototypeOf(part)
    const isRecord = kind === null || Object.getPrototypeOf(kind) === null
    if (isRecord || Array.isArray(part) || typeof part === 'boolean') return false
    throw new TypeError('Only plain records, lists, texts, numbers and byte arrays can be sent.')
  }
  const rest = takeOut(value, special, leaves)
  const places = leaves.map(({ path, value: leaf }): Place => {
    return leaf instanceof Uint8Array ? { path, parcel: send(leaf as Uint8Array<ArrayBuffer>) } : { path }
  })
  const text = JSON.stringify([rest, places])
  return text.length < 100_000 ? text : send(text)
}

export async function unpack(text: string, take: (name: string) => Promise<Uint8Array>): Promise<unknown> {
  const whole = text.startsWith('[') ? text : new TextDecoder().decode(await take(text))
  const [rest, places] = JSON.parse(whole) as [unknown, Place[]]
  if (places.length === 0) return rest
  const leaves = places.map(async ({ path, parcel }) => ({ path, value: parcel && (await take(parcel)) }))
  return putBack(rest, await Promise.all(leaves))
}
