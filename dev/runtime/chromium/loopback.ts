// The layer's own server on 127.0.0.1. Every address it gives out has an unguessable part, so that only those use
// it whom the layer has told.
import { randomBytes } from 'node:crypto'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

type Route = (rest: string, request: IncomingMessage, response: ServerResponse) => void | Promise<void>
export type Loopback = ReturnType<typeof openLoopback>

export function openLoopback() {
  const routes = new Map<string, Route>()

  const server = createServer(async (request, response) => {
    const [, secret = '', rest = ''] = request.url!.split('/')
    const route = routes.get(secret)
    try {
      if (route) await route(rest, request, response)
      else response.writeHead(404).end()
    } catch {
      if (!response.headersSent) response.writeHead(500)
      response.end()
    }
  })
  const port = new Promise<number>((resolve, reject) => {
    server.once('error', reject)
    server.listen(0, '127.0.0.1', () => resolve((server.address() as AddressInfo).port))
  })

  return {
    /** The address under which `route` answers; whatever follows it is handed over as `rest`. */
    async open(route: Route): Promise<string> {
      const secret = randomBytes(24).toString('base64url')
      routes.set(secret, route)
      return `http://127.0.0.1:${await port}/${secret}/`
    },
  }
}
