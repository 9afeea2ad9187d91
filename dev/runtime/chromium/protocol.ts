// Speaks Chromium's debugging protocol over a pair of pipes: one JSON text after another, each ended by a zero.
import type { Readable, Writable } from 'node:stream'
import type { CDPSession } from 'playwright-core'

/** One page or frame of the browser; `send` and `on` know every command and event by its name. */
export type Session = Pick<CDPSession, 'send' | 'on'>
export type Protocol = ReturnType<typeof openProtocol>

/**
 * One shape for what comes in: with an `id` it answers a call, without one it is an event.
 */
type Message = {
  id?: number
  method?: string
  params?: object
  result?: object
  error?: { message: string }
  sessionId?: string
}
type Listener = (params: object) => void

export function openProtocol(output: Writable, input: Readable) {
  // Calls without an answer so far, by id. An entry leaves when its answer comes or when the pipe
  // ends.
  const waiting = new Map<number, { method: string } & PromiseWithResolvers<object>>()
  const listeners = new Map<string, Set<Listener>>()
  let last = 0
  let closed = false
  // Bytes of a message whose zero is still to come. They are decoded once joined, so a character
  // split between two chunks stays whole.
  let pieces: Buffer[] = []

  // The session belongs to the key, so the same event in two sessions reaches different listeners.
  // The browser's own events have an empty session.
  const eventKey = (method: string, session = '') => `${session} ${method}`

  function receive(message: Message) {
    if (message.id === undefined) {
      for (const listener of listeners.get(eventKey(message.method!, message.sessionId)) ?? [])
        listener(message.params!)
      return
    }
    const call = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.error) call?.reject(new Error(`${call.method}: ${message.error.message}`))
    else call?.resolve(message.result!)
  }

  input.on('data', (data: Buffer) => {
    // A chunk may end in the middle of a message or hold several: of `ab`, zero, `cd`, the loop
    // delivers `ab` behind the kept pieces, and `cd` waits for the next chunk.
    for (let end = data.indexOf(0); end >= 0; end = data.indexOf(0)) {
      const text = Buffer.concat([...pieces, data.subarray(0, end)]).toString()
      pieces = []
      data = data.subarray(end + 1)
      receive(JSON.parse(text))
    }
    if (data.length) pieces.push(data)
  })
  const end = () => {
    closed = true
    for (const { method, reject } of waiting.values()) reject(new Error(`${method}: Chromium has ended`))
    waiting.clear()
  }
  input.on('close', end).on('error', end)
  output.on('error', end)

  function session(sessionId?: string): Session {
    return {
      send(method: string, params?: object) {
        const call = { method, ...Promise.withResolvers<object>() }
        if (closed) call.reject(new Error(`${method}: Chromium has ended`))
        else {
          // Entered before writing, so that the answer finds its call. Sessions share this
          // counter, hence an id alone identifies a call.
          waiting.set(++last, call)
          output.write(JSON.stringify({ id: last, method, params, sessionId }) + '\0')
        }
        return call.promise
      },
      on(method: string, listener: Listener) {
        const key = eventKey(method, sessionId)
        listeners.set(key, (listeners.get(key) ?? new Set()).add(listener))
      },
    } as Session
  }

  return { browser: session(), session }
}
