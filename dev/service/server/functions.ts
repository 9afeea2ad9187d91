import { readdirSync } from 'node:fs'
import { getConnInfo } from '@hono/node-server/conninfo'
import { Hono } from 'hono'
import type { EdgeFunction } from '../../../supabase/functions/_platform/function.ts'
import type { MediaStore, Platform } from '../../../supabase/functions/_platform/platform.ts'
import type { Database } from '../database/index.ts'
import type { Keys } from '../keys.ts'

const folder = new URL('../../../supabase/functions/', import.meta.url)

/** Runs the very files that a hosted project runs. */
export function createFunctions({
  database,
  keys,
  media,
  url,
}: {
  database: Database
  keys: Keys
  media: MediaStore
  url: () => string
}) {
  const names = new Set(readdirSync(folder).filter((name) => !name.startsWith('_')))
  const functions = new Hono()

  functions.all('/:name', async (context) => {
    const name = context.req.param('name')
    if (!names.has(name)) return context.json({ error: 'Эта возможность пока не подключена.' }, 404)
    const platform: Platform = {
      url: url(),
      publicKey: keys.publicKey,
      serviceKey: keys.serviceKey,
      query: database.query,
      transaction: (run) => database.transaction(run),
      media,
      setting: (name) => process.env[name],
    }
    const { default: run } = (await import(new URL(`${name}/index.ts`, folder).href)) as {
      default: EdgeFunction
    }
    const request = new Request(context.req.raw)
    request.headers.set('x-forwarded-for', getConnInfo(context).remote.address ?? '')
    return run(request, platform)
  })

  return functions
}
