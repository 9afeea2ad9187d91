/*
 * Builds one HTTP service from the auth, rest, functions, texts and media routes and the realtime
 * socket, all sharing one database and one set of keys. Requests pass the cross-origin rule and,
 * on some paths, a size limit before they reach a route. Start-up has an order: realtime and the
 * routes are made first, old leases are cleared before anything listens, and only then is the real
 * port known. Sockets and housekeeping come last, because the timed jobs call the service at that
 * address.
 */
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { serve } from '@hono/node-server'
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import type { Database } from '../database/index.ts'
import type { Keys } from '../keys.ts'
import { createAuth } from './auth/index.ts'
import { atMost } from './bodies.ts'
import { createCallers } from './callers.ts'
import { createFunctions } from './functions.ts'
import { createMedia } from './media/index.ts'
import { startHousekeeping } from './housekeeping.ts'
import { isOwnOrigin } from './origins.ts'
import { createRealtime } from './realtime/index.ts'
import { report } from './report.ts'
import { createRest } from './rest/index.ts'

const MB = 1 << 20
// longer than a page's pauses: a request never meets a connection that is just being closed
const KEEP_OPEN_MS = 75_000
/**
 * Given to Node as the header limit, so the address and all headers of a request share it; Node's
 * own 16 KiB would be too little for long lists.
 */
const LONGEST_ADDRESS = 64 * 1024 // lists of a hundred ids

export type Options = {
  database: Database
  keys: Keys
  /** Where files are kept. */
  directory: string
  host: string
  port: number
  /** Tells whoever runs the service what a page has asked of them. */
  say: (line: string) => void
}

/** Every surface of the service on one port. */
export async function startServer({ database, keys, directory, host, port, say }: Options) {
  const callers = createCallers(keys)
  const realtime = await createRealtime({ database, callers })
  // `url` is passed as a function because it is declared further down and filled in only after
  // listening; calling it during set-up would throw.
  const media = await createMedia({ directory, secret: keys.secret, url: () => url })
  const app = new Hono()
  let url = ''

  app.use(
    cors({
      origin: (origin) => (isOwnOrigin(origin) ? origin : null),
      allowMethods: ['GET', 'HEAD', 'POST', 'PUT', 'PATCH', 'DELETE'],
      exposeHeaders: ['content-length', 'content-range', 'content-type'],
      maxAge: 7200,
    }),
  )
  // Hono runs handlers in the order they were added, so the limits have to stand before the routes
  // they guard.
  app.use('/auth/*', atMost(MB))
  app.use('/rest/*', atMost(MB))
  // a request to agents carries pictures and documents
  const [forMost, forAgents] = [atMost(2 * MB), atMost(40 * MB)]
  app.use('/functions/*', (context, next) =>
    (context.req.path.endsWith('/ai-agent-run') ? forAgents : forMost)(context, next),
  )
  app.route('/auth/v1', createAuth({ database, callers, secret: keys.secret }))
  app.route('/rest/v1', await createRest({ database, callers }))
  const functions = createFunctions({
    database,
    callers,
    keys,
    media: media.media,
    url: () => url,
    // Goes straight into the app's own routes, with no network connection in between.
    ask: (request) => app.fetch(request),
    say,
  })
  app.route('/functions/v1', functions.app)
  app.all('/v1/*', functions.cloud)
  app.route('/texts', functions.texts.app)
  app.route('/media/v1', media.app)
  app.notFound((context) => context.json({ message: 'Nothing is served at this address.' }, 404))
  app.onError((error, context) => {
    report('Request', error)
    return context.json({ message: 'Сервис не ответил. Повторите позже.' }, 500)
  })

  // whoever worked on them is gone: this service is alone with its database
  await database.query(
    'update private.ai_tasks set lease = null, leased_until = null where lease is not null',
  )

  // A port that can't be taken rejects here; realtime already has a timer and a database listener
  // running, so it is closed before the error goes on.
  const http = await new Promise<Server>((resolve, reject) => {
    const server = serve(
      {
        fetch: app.fetch,
        hostname: host,
        port,
        serverOptions: { maxHeaderSize: LONGEST_ADDRESS, keepAliveTimeout: KEEP_OPEN_MS },
      },
      () => resolve(server),
    ) as Server
    server.on('error', reject)
  }).catch(async (error: unknown) => {
    await realtime.close()
    throw error
  })
  realtime.attach(http)
  const { address, port: taken } = http.address() as AddressInfo
  url = `http://${address === '::' || address === '0.0.0.0' ? '127.0.0.1' : address}:${taken}`
  const housekeeping = startHousekeeping({ query: database.query, url, serviceKey: keys.serviceKey })

  return {
    url,
    receiveText: functions.texts.receive,
    // Timers stop first, so that no new job meets a half-closed service. Connections are cut
    // before `http.close`, whose callback waits until the last one has ended.
    async close() {
      housekeeping.stop()
      await functions.close()
      await realtime.close()
      http.closeAllConnections()
      await new Promise((resolve) => http.close(resolve))
    },
  }
}
