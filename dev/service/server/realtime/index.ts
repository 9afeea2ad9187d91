/*
 * Opens WebSocket connections on the HTTP server and keeps watch over them. An upgrade request is
 * checked first, then `servePage` answers the page while `deliverChanges` feeds it from the
 * database; both meet in the shared `channels`. A regular check ends silent connections, drops
 * channels with expired tokens and marks sessions that have ended.
 */
import type { IncomingMessage, Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Database } from '../../database/index.ts'
import type { Callers } from '../callers.ts'
import { isOwnOrigin } from '../origins.ts'
import { createChannels } from './channel.ts'
import { deliverChanges } from './changes.ts'
import { servePage } from './page.ts'
import { createRights } from './rights.ts'

const PATH = '/realtime/v1/websocket'
const CHECK_MS = 30_000
const SILENCE_MS = 90_000 // a page speaks every 25 s
const TOKEN_GRACE_S = 60 // time for a page to hand over its refreshed token

/** Open pages hear of changes to rows they may see, and of each other on private topics. */
export async function createRealtime({ database, callers }: { database: Database; callers: Callers }) {
  const channels = createChannels()
  const rights = createRights(database)
  const feed = await deliverChanges({ database, channels, rights })
  const server = new WebSocketServer({ noServer: true, maxPayload: 64 << 10 })
  // Weak, so an entry goes with its socket and needs no clearing.
  const lastHeard = new WeakMap<WebSocket, number>()

  server.on('connection', (socket) => {
    const hear = () => lastHeard.set(socket, Date.now())
    hear()
    socket.on('message', hear)
    servePage({ socket, channels, callers, rights })
  })

  async function mayOpen({ url = '', headers: { origin } }: IncomingMessage) {
    const address = URL.parse(url, 'http://localhost')
    // Browsers name the origin of a page; a client that sends none is judged by its `apikey`
    // alone.
    if (address?.pathname !== PATH || (origin && !isOwnOrigin(origin))) return false
    return Boolean(await callers.byToken(address.searchParams.get('apikey') ?? ''))
  }

  const check = setInterval(() => {
    const now = Date.now()
    for (const socket of server.clients) if (now - lastHeard.get(socket)! > SILENCE_MS) socket.terminate()
    for (const channel of channels.all()) {
      // `expires` is in seconds, `now` in milliseconds. A token that ends at 1000 costs its
      // channel at the first check after 1060; one without an end stays.
      if ((channel.caller.expires ?? Infinity) + TOKEN_GRACE_S < now / 1000) channels.drop(channel)
    }
    void rights.markEnded(channels.all()).catch(() => {}) // the next check tries again
  }, CHECK_MS)

  return {
    attach(http: Server) {
      http.on('upgrade', (request, socket, head) => {
        const open = () =>
          server.handleUpgrade(request, socket, head, (client) => server.emit('connection', client, request))
        const refuse = () => socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n')
        // Set before the wait for `mayOpen`: a socket error that nobody listens for would bring
        // down the process.
        socket.on('error', () => socket.destroy())
        void mayOpen(request).then((yes) => (yes ? open() : refuse()))
      })
    },
    async close() {
      clearInterval(check)
      // With `noServer`, closing the WebSocket server leaves its clients open, so they are ended
      // by hand. The feed comes last and waits for a delivery still under way.
      for (const socket of server.clients) socket.terminate()
      server.close()
      await feed.close()
    },
  }
}
