import { createHmac } from 'node:crypto'
import { readdirSync } from 'node:fs'
import { getConnInfo } from '@hono/node-server/conninfo'
import { type Context, Hono } from 'hono'
import type { EdgeFunction, MediaStore, Platform } from '../../../supabase/functions/_platform/platform.ts'
import { createVault } from '../../../supabase/functions/_platform/vault.ts'
import type { Database } from '../database/index.ts'
import type { Keys } from '../keys.ts'
import type { Callers } from './callers.ts'
import { report } from './report.ts'
import { createTexts } from './texts.ts'

const folder = new URL('../../../supabase/functions/', import.meta.url)

/** Runs the very files that a hosted project runs. */
export function createFunctions({
  database,
  callers,
  keys,
  media,
  url,
  ask,
  say,
}: {
  database: Database
  callers: Callers
  keys: Keys
  media: MediaStore
  url: () => string
  /** The service's own answer, without a way through the network. */
  ask: (request: Request) => Response | Promise<Response>
  /** Tells whoever runs the service what a page has asked of them. */
  say: (line: string) => void
}) {
  const names = new Set(
    readdirSync(folder, { withFileTypes: true }).flatMap((entry) =>
      entry.isDirectory() && !entry.name.startsWith('_') ? entry.name : [],
    ),
  )
  const functions = new Hono()
  const vault = createVault(process.env['TALVEK_VAULT_KEY'] ?? keys.vaultKey)
  const texts = createTexts({
    key: createHmac('sha256', keys.secret).update('texts').digest('base64url'),
    url,
    say,
    call: async (name, headers, body) =>
      functions.request(`/${name}`, {
        method: 'POST',
        headers: { ...headers, apikey: keys.publicKey },
        body: JSON.stringify(body),
      }),
  })

  // somebody's browser comes back from signing in elsewhere: it brings a number that only the service has made
  functions.get('/ai-connection-oauth', (context) => run('ai-connection-oauth', context))

  functions.all('/:name', async (context) => {
    // a key in a header of its own: no other site can send that from somebody's browser
    if (!(await callers.byToken(context.req.header('apikey') ?? ''))) {
      return context.json({ error: 'Запрос без ключа сервиса.' }, 401)
    }
    return run(context.req.param('name'), context)
  })

  const ending = new AbortController()
  const underWay = new Set<Promise<unknown>>()

  async function run(name: string, context: Context) {
    if (!names.has(name)) return context.json({ error: 'Эта возможность пока не подключена.' }, 404)
    const platform: Platform = {
      url: url(),
      fetch: async (address, request) => ask(new Request(address, request)),
      publicKey: keys.publicKey,
      serviceKey: keys.serviceKey,
      query: database.query,
      transaction: (run) => database.transaction(run),
      media,
      vault,
      // by whichever way the caller came: the address of a file leads back there
      cloudUrl: new URL(context.req.url).origin,
      afterwards(work) {
        const done = work()
          .catch((error) => ending.signal.aborted || report('Afterwards', error))
          .finally(() => underWay.delete(done))
        underWay.add(done)
      },
      ending: ending.signal,
      setting: (name) => process.env[name] ?? texts.settings[name],
      awaitText: texts.await,
      addressOf: () => getConnInfo(context).remote.address ?? '',
    }
    const { default: answer } = (await import(new URL(`${name}/index.ts`, folder).href)) as {
      default: EdgeFunction
    }
    return answer(context.req.raw, platform)
  }

  return {
    app: functions,
    /** For callers who know nothing of the service's keys: the function checks them all by itself. */
    cloud: (context: Context) => run('cloud', context),
    texts,
    /** Breaks off what takes long, and waits for the rest: it still needs the database. */
    async close() {
      ending.abort()
      await Promise.all(underWay)
    },
  }
}
