// Sorts the tests by what they need. Their folders and imports tell, so nobody has to name it or can forget to.
import { globSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** `rules` need nothing and take seconds, `service` starts the local one or its database, `windows` opens real ones. */
export type TestKind = 'rules' | 'service' | 'windows'

const root = fileURLToPath(new URL('..', import.meta.url))

export function testsByKind(): Record<TestKind, string[]> {
  const tests: Record<TestKind, string[]> = { rules: [], service: [], windows: [] }
  for (const path of globSync('{app,src,routes,supabase,dev,bench,e2e}/**/*.test.{ts,tsx}', { cwd: root })) {
    tests[kindOf(path)].push(path)
  }
  return tests
}

function kindOf(path: string): TestKind {
  if (/^(e2e|dev.runtime)\b/.test(path)) return 'windows'
  const service = join(root, 'dev/service/')
  return [...reachedFrom(join(root, path))].some((file) => file.startsWith(service)) ? 'service' : 'rules'
}

/** The file itself and all of ours that it imports, directly or not. */
function reachedFrom(file: string, reached = new Set<string>()) {
  if (reached.has(file)) return reached
  reached.add(file)
  for (const next of importsOf(file)) reachedFrom(next, reached)
  return reached
}

const known = new Map<string, string[]>()
function importsOf(file: string) {
  const seen = known.get(file)
  if (seen) return seen
  const code = /\.tsx?$/.test(file) ? readFileSync(file, 'utf8') : ''
  const imports = code.matchAll(/^(?:import|export) (?!type )[^'"]*'(\.[^']+)'|\bimport\('(\.[^']+)'\)/gm)
  const files = [...imports].flatMap(
    ([, fixed, onDemand]) => resolve(join(file, '..', fixed ?? onDemand)) ?? [],
  )
  known.set(file, files)
  return files
}

const resolve = (path: string) =>
  [path, `${path}.ts`, `${path}.tsx`, join(path, 'index.ts')].find((candidate) =>
    statSync(candidate, { throwIfNoEntry: false })?.isFile(),
  )
