// Builds the shell and the page into build/, when anything that they are made of has changed.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

import { build as viteBuild } from 'vite'

import { buildShell } from '../app/build.ts'
import { takeLock } from './lock.ts'

export type Backend = { url: string; publicKey: string }
/** What a page leaves out unless its build turns it on: by this option, or by the setting `VITE_TALVEK_…=1`. */
export type Switch = 'AI_PLATFORM_ENABLED' | 'PHONE_AUTH_ENABLED'
type PageOptions = { mode?: string; outDir?: string; switches?: readonly Switch[] }

const root = fileURLToPath(new URL('..', import.meta.url))
const stamp = join(root, 'build', 'built-from')
const sources = [
  'app',
  'src',
  'routes',
  'assets',
  'supabase/functions/_brain/rules',
  'package-lock.json',
  'vite.config.ts',
  'index.html',
]

/** For whoever runs what is built here: others must not change it meanwhile. Undefined when somebody does already. */
export const takeBuild = () => takeLock(join(root, 'build', 'start-lock'))

export async function buildTalvek(backend: Backend | null) {
  const state = fingerprint(backend)
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state) return
  forgetBuild() // one that breaks off must not look finished
  await Promise.all([buildShell(), buildPage(backend)])
  writeFileSync(stamp, state)
}

export const forgetBuild = () => rmSync(stamp, { force: true })

export async function buildPage(
  backend: Backend | null,
  { mode = 'production', outDir, switches = [] }: PageOptions = {},
) {
  nameBackend(backend)
  process.env.NODE_ENV = 'production' // a test runner says "test", and would get a page that checks itself all the time
  return viteBuild({
    root,
    mode,
    logLevel: 'warn',
    build: outDir ? { outDir } : {},
    define: Object.fromEntries(switches.map((name) => [`import.meta.env.VITE_TALVEK_${name}`, '"1"'])),
  })
}

/** Tells the page's build which service to talk to. */
export function nameBackend(backend: Backend | null) {
  if (!backend) return
  process.env.VITE_TALVEK_BACKEND_URL = backend.url
  process.env.VITE_TALVEK_BACKEND_KEY = backend.publicKey
}

/** The service that settings name, or null: `VITE_TALVEK_BACKEND_URL` and `VITE_TALVEK_BACKEND_KEY`. */
export function configuredBackend(): Backend | null {
  const { VITE_TALVEK_BACKEND_URL: url, VITE_TALVEK_BACKEND_KEY: publicKey } = process.env
  return url && publicKey ? { url, publicKey } : null
}

function fingerprint(backend: Backend | null) {
  const names = Object.keys(process.env).filter((name) => name.startsWith('VITE_'))
  const settings = [backend, ...names.toSorted().map((name) => `${name}=${process.env[name]}`)]
  const hash = createHash('sha256').update(JSON.stringify(settings))
  const add = (path: string) => {
    const { mtimeMs, size } = statSync(join(root, path))
    hash.update(`${path}:${mtimeMs}:${size}\n`)
  }
  for (const source of sources) {
    if (!existsSync(join(root, source))) continue
    add(source)
    if (!statSync(join(root, source)).isDirectory()) continue
    for (const entry of readdirSync(join(root, source), { recursive: true, encoding: 'utf8' }).toSorted()) {
      add(join(source, entry))
    }
  }
  return hash.digest('hex')
}
