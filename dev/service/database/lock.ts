import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

/**
 * Two processes on one folder destroy rows silently, so the second one stops with a sentence that names the first.
 * SQLite's lock is the operating system's: it ends with its process, however that dies.
 */
export function lockDirectory(directory: string): () => void {
  mkdirSync(directory, { recursive: true })
  const lock = new DatabaseSync(join(directory, 'lock'))
  const holder = join(directory, 'lock.pid')
  try {
    lock.exec('begin exclusive')
  } catch {
    lock.close()
    throw new Error(
      `The data in ${directory} is in use by process ${readFileSync(holder, 'utf8')}: stop that one first.`,
    )
  }
  writeFileSync(holder, String(process.pid))
  return () => lock.close()
}
