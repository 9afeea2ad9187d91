export type Fate =
  /** The request never reaches the service. */
  | 'drop'
  /** The service does its work, and nobody hears of it. */
  | 'loseAnswer'
  /** Answered after so many milliseconds. */
  | number
  | 'pass'

/** Bodies of large files aren't remembered: a test of flat memory would find its own recorder. */
const LARGE_BYTES = 1024 ** 2

export type Network = ReturnType<typeof createNetwork>

/** The way between one person and the service, with all that can happen on it. */
export function createNetwork() {
  const sockets = new Set<WebSocket>()
  let online = true
  let decide: (url: string, init: RequestInit | undefined) => Fate = () => 'pass'
  const seen: { url: string; method: string; body: unknown }[] = []
  const said: string[] = []
  const underWay = new Set<Promise<unknown>>()

  class Socket extends WebSocket {
    constructor(url: string | URL, protocols?: string | string[]) {
      // Nobody listens on the first port: the socket reports what a missing network does.
      super(online ? url : 'ws://127.0.0.1:1', protocols)
      sockets.add(this)
      this.addEventListener('close', () => sockets.delete(this))
    }
    override send(data: Parameters<WebSocket['send']>[0]) {
      if (!(data instanceof Blob)) said.push(typeof data === 'string' ? data : new TextDecoder().decode(data))
      super.send(data)
    }
  }

  async function controlledFetch(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
    const url = input instanceof Request ? input.url : String(input)
    const isLarge = init?.body instanceof Uint8Array && init.body.length > LARGE_BYTES
    seen.push({ url, method: init?.method ?? 'GET', body: isLarge ? undefined : init?.body })
    const fate = online ? decide(url, init) : 'drop'
    if (fate === 'drop') throw new TypeError('fetch failed')
    if (typeof fate === 'number') await new Promise((resolve) => setTimeout(resolve, fate))
    const asked = fetch(input, init)
    underWay.add(asked)
    const answer = await asked.finally(() => underWay.delete(asked))
    if (fate !== 'loseAnswer') return answer
    await answer.arrayBuffer() // the service has finished
    throw new TypeError('fetch failed')
  }

  return {
    fetch: controlledFetch,
    Socket,
    /** Every request so far: what left this computer. */
    seen,
    /** What left it over websockets. */
    said,
    /** When the service has done all that it was asked, also for somebody who no longer hears of it. */
    async settled() {
      while (underWay.size) await Promise.allSettled(underWay)
    },
    isOnline: () => online,
    setOnline(next: boolean) {
      online = next
      if (!next) for (const socket of sockets) socket.close()
    },
    /** What happens to each request while the network is there. */
    decide(next: typeof decide) {
      decide = next
    },
    close() {
      for (const socket of sockets) socket.close()
    },
  }
}
