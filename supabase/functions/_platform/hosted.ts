/*
 * Builds the platform that functions run on when hosted: a small Postgres pool, signed addresses
 * for files in a storage bucket, the vault and work that outlasts an answer. The platform is made
 * once, before the first request, and shared by all requests of the process. Around each answer it
 * adds the headers that browsers need to call from another origin.
 */
import { createClient } from '@supabase/supabase-js'
import pg from 'pg'
import type { EdgeFunction, MediaStore, Platform, Row } from './platform.ts'
import { createVault } from './vault.ts'

// On a hosted project every function is a program of its own: it makes its platform from the project's settings and
// answers browsers itself.

type Settings = { get: (name: string) => string | undefined }

/** A hosted function ends with its answer unless it is told to wait. */
const { EdgeRuntime: runtime } = globalThis as {
  EdgeRuntime?: { waitUntil: (work: Promise<unknown>) => void }
}

/** Made by hand, private: files reach it only by the addresses signed here. */
const BUCKET = 'media'

/**
 * By default pg gives 64-bit integers as strings and timestamps with a zone as Date objects. As a
 * Number, an integer is exact only up to 2^53 - 1.
 */
const reading = {
  getTypeParser: (type: number, format?: 'text' | 'binary') =>
    // bytes of a file are numbers, and times stay text
    type === 20 ? Number : type === 1184 ? String : pg.types.getTypeParser(type, format),
}

export function serveHosted(
  answer: EdgeFunction,
  serve: (run: (request: Request) => Promise<Response>) => void,
  settings: Settings,
) {
  // Outside the handler, so a missing required setting stops the start instead of failing single
  // requests.
  const platform = createPlatform(settings)
  serve(async (request) => {
    const headers = {
      'Access-Control-Allow-Origin': request.headers.get('origin') ?? '*',
      'Access-Control-Allow-Headers': request.headers.get('access-control-request-headers') ?? '',
      'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
      Vary: 'Origin',
    }
    // A browser's preflight ends here; the function itself would try to read it as a call.
    if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers })
    const response = await answer(request, platform)
    // Set, not appended: these values replace headers of the same name from the function.
    for (const [name, value] of Object.entries(headers)) response.headers.set(name, value)
    return response
  })
}

function createPlatform(settings: Settings): Platform {
  // An empty setting counts as missing too.
  const needed = (name: string) => {
    const value = settings.get(name)
    if (!value) throw new Error(`The setting ${name} is missing.`)
    return value
  }
  const url = needed('SUPABASE_URL')
  const serviceKey = needed('SUPABASE_SERVICE_ROLE_KEY')
  // With two connections, a third query at the same time waits. The platform's own `query`, used
  // inside a transaction, takes the other connection: it runs outside that transaction and doesn't
  // see its uncommitted changes.
  const pool = new pg.Pool({ connectionString: needed('SUPABASE_DB_URL'), max: 2, types: reading })
  pool.on('error', () => {}) // a broken idle connection is replaced at the next query
  const queryOn =
    (connection: pg.Pool | pg.PoolClient) =>
    async <T extends Row>(sql: string, params?: unknown[]) =>
      (await connection.query<T>(sql, params)).rows

  return {
    url,
    fetch,
    serviceKey,
    publicKey: needed('SUPABASE_ANON_KEY'),
    setting: (name) => settings.get(name),
    // the gateway's own word: what comes first in `x-forwarded-for` is whatever the caller has put there
    addressOf: ({ headers }) =>
      headers.get(settings.get('TALVEK_ADDRESS_HEADER') ?? 'cf-connecting-ip') ?? '',
    media: createMedia(url, serviceKey),
    vault: createVault(settings.get('TALVEK_VAULT_KEY')),
    cloudUrl: settings.get('TALVEK_CLOUD_URL') ?? `${url}/functions/v1/cloud`,
    // The catch comes before waitUntil, so failed work is logged and never becomes an unhandled
    // rejection. Without the runtime object the work still runs, but nothing holds the process for
    // it.
    afterwards(work) {
      const done = work().catch((error: unknown) =>
        console.error(error instanceof Error ? error.stack : error),
      )
      runtime?.waitUntil(done)
    },
    ending: new AbortController().signal,
    query: queryOn(pool),
    // `run` has to use the query it is handed, which is bound to this one connection. Whatever it
    // throws, a Refusal included, undoes its changes and reaches the caller.
    async transaction(run) {
      const client = await pool.connect()
      try {
        await client.query('begin')
        const result = await run(queryOn(client))
        await client.query('commit')
        return result
      } catch (error) {
        await client.query('rollback')
        throw error
      } finally {
        // Needed on both ways out: with so small a pool, two connections kept back would leave
        // every later query waiting.
        client.release()
      }
    },
  }
}

/** A file is a folder in the bucket, its parts the objects in it. */
function createMedia(url: string, serviceKey: string): MediaStore {
  const bucket = createClient(url, serviceKey, { auth: { persistSession: false } }).storage.from(BUCKET)
  // Parts count from 0 and the last may be shorter: 25 bytes in parts of 10 give ceil(2.5) = 3
  // names, path/0 to path/2. An empty file has none.
  const names = ({ path, byteSize, partSize }: { path: string; byteSize: number; partSize: number }) =>
    Array.from({ length: Math.ceil(byteSize / partSize) }, (_, part) => `${path}/${part}`)

  async function partsOf(path: string) {
    const { data, error } = await bucket.list(path, { limit: 1000 })
    if (error) throw error
    return data
  }

  return {
    uploadUrls: (file) =>
      Promise.all(
        names(file).map(async (name) => {
          // With upsert, a part whose upload broke off can be sent again under the same name.
          const { data, error } = await bucket.createSignedUploadUrl(name, { upsert: true })
          if (error) throw error
          return data.signedUrl
        }),
      ),
    downloadUrls: (files) =>
      Promise.all(
        files.map(async (file) => {
          const { data, error } = await bucket.createSignedUrls(names(file), file.seconds)
          if (error) throw error
          // Errors also come for single parts; one part without an address fails the whole call,
          // as a file with a gap is of no use.
          return data.map(({ signedUrl, path, error }) => {
            if (!signedUrl) throw new Error(`${path}: ${error}`)
            return signedUrl
          })
        }),
      ),
    async sizes(path) {
      // Object names are part numbers, so "3" becomes the key 3. Parts that were not uploaded are
      // simply absent from the map.
      return new Map(
        (await partsOf(path)).map(({ name, metadata }) => [Number(name), Number(metadata?.['size'])]),
      )
    },
    async write(path, part, bytes) {
      const { error } = await bucket.upload(`${path}/${part}`, bytes, { upsert: true })
      if (error) throw error
    },
    async read(path, part) {
      const { data, error } = await bucket.download(`${path}/${part}`)
      // A status of 400 or 404 is taken as a part that isn't there and gives undefined; other
      // errors are thrown.
      if (error && !('status' in error && [400, 404].includes(Number(error.status)))) throw error
      return data ? new Uint8Array(await data.arrayBuffer()) : undefined
    },
    async remove(paths) {
      for (const path of paths) {
        const parts = (await partsOf(path)).map(({ name }) => `${path}/${name}`)
        // A path without parts passes as removed, so a call that failed halfway can be repeated
        // with the same list.
        const { error } = parts.length ? await bucket.remove(parts) : { error: null }
        if (error) throw error
      }
    },
  }
}
