// Joins the two script worlds of one page. They share its elements but no values, so calls go as events on an
// element that only they know; the browser copies what an event carries. The page gets this file as text.
import { putBack, takeOut, type Leaf } from './values.ts'

type Anything = (...args: unknown[]) => unknown
type Link = { path: string[]; function?: number; promise?: number; bytes?: number }
type Carried = { rest: unknown; links: Link[] }
type Message =
  | { call: number; args: Carried }
  | { answer: Carried }
  | { thrown: unknown }
  | { settled: number; value?: Carried; reason?: unknown }

/**
 * Runs in both worlds and returns the other's `entry`. Functions given as arguments or results can be called from
 * the other world, promises settle there; everything else arrives as a copy.
 */
export function joinWorlds(
  element: EventTarget,
  sends: string,
  hears: string,
  entry: (...args: never[]) => unknown,
): Anything {
  const functions = [entry as Anything]
  const promises = new Map<number, PromiseWithResolvers<unknown>>()
  const arrived: Uint8Array[] = []
  let promiseCount = 0
  let answer: Message | undefined

  const post = (message: Message) => element.dispatchEvent(new CustomEvent(sends, { detail: message }))

  function wrap(value: unknown): Carried {
    const leaves: Leaf[] = []
    const special = (part: unknown) =>
      typeof part === 'function' || part instanceof Promise || part instanceof Uint8Array
    const rest = takeOut(value, special, leaves)
    let bytes = 0
    const links = leaves.map(({ path, value: leaf }) => {
      if (leaf instanceof Uint8Array) {
        // Of all events this one lets both worlds see the same memory; copies of large files take long.
        element.dispatchEvent(new MIDIMessageEvent(sends, { data: leaf as Uint8Array<ArrayBuffer> }))
        return { path, bytes: bytes++ }
      }
      if (leaf instanceof Promise) return { path, promise: follow(leaf) }
      const known = functions.indexOf(leaf as Anything)
      return { path, function: known >= 0 ? known : functions.push(leaf as Anything) - 1 }
    })
    return { rest, links }
  }

  function unwrap({ rest, links }: Carried) {
    const blocks = arrived.splice(0)
    return putBack(
      rest,
      links.map(({ path, function: id, promise, bytes }) => {
        if (bytes !== undefined) return { path, value: blocks[bytes] }
        if (id !== undefined) return { path, value: (...args: unknown[]) => call(id, args) }
        const pending = Promise.withResolvers<unknown>()
        promises.set(promise!, pending)
        return { path, value: pending.promise }
      }),
    )
  }

  function follow(promise: Promise<unknown>) {
    const settled = promiseCount++
    promise.then(
      (value) => post({ settled, value: wrap(value) }),
      (reason) => post({ settled, reason }),
    )
    return settled
  }

  function call(id: number, args: unknown[]) {
    post({ call: id, args: wrap(args) })
    const result = answer // events are heard before `dispatchEvent` returns
    answer = undefined
    if (result && 'answer' in result) return unwrap(result.answer)
    throw result && 'thrown' in result ? result.thrown : new Error('An argument could not be copied.')
  }

  element.addEventListener(hears, (event) => {
    if (event instanceof MIDIMessageEvent) {
      arrived.push(event.data!)
      return
    }
    const message = (event as CustomEvent<Message>).detail
    if ('settled' in message) {
      const pending = promises.get(message.settled)
      promises.delete(message.settled)
      if (message.value) pending?.resolve(unwrap(message.value))
      else pending?.reject(message.reason)
    } else if ('call' in message) {
      try {
        post({ answer: wrap(functions[message.call](...(unwrap(message.args) as unknown[]))) })
      } catch (thrown) {
        post({ thrown })
      }
    } else answer = message
  })

  return (...args) => call(0, args)
}
