// The layer's own server on 127.0.0.1: cached media, messages of the bridge script, hand-over of a second start.
// Its address has an unguessable part, so nobody else on this machine can use it.
import { randomBytes } from 'node:crypto'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { WebSocketServer, type WebSocket } from 'ws'

type Route = (rest: string, request: IncomingMessage, response: ServerResponse) => void | Promise<void>
export type Loopback = ReturnType<typeof openLoopback>

export function openLoopback() {
  const secret = randomBytes(24).toString('base64url')
  const routes = new Map<string, Route>()
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 2 ** 30, skipUTF8Validation: true })
  let connected = (_token: string, socket: WebSocket) => socket.close()

  const server = createServer(async (request, response) => {
    const [, given, name = '', rest = ''] = request.url!.split('/')
    const route = given === secret ? routes.get(name) : undefined
    try {
      if (route) await route(rest, request, response)
      else response.writeHead(404).end()
    } catch {
      if (!response.headersSent) response.writeHead(500)
      response.end()
    }
  })
  server.on('upgrade', (request, socket, head) => {
    const [, given, name, token = ''] = request.url!.split('/')
    if (given !== secret || name !== 'messages') return socket.destroy()
    sockets.handleUpgrade(request, socket, head, (opened) => connected(token, opened))
  })

  const listening = new Promise<string>((resolve, reject) => {
    server.once('error', reject)
    server.listen(0, '127.0.0.1', () =>
      resolve(`127.0.0.1:${(server.address() as AddressInfo).port}/${secret}`),
    )
  })

  return {
    /** Host, port and the unguessable part. */
    address: listening,
    route(name: string, route: Route) {
      routes.set(name, route)
    },
    onSocket(listener: (token: string, socket: WebSocket) => void) {
      connected = listener
    },
  }
}
