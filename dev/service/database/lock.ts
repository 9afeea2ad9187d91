import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { takeLock } from '../../lock.ts'

/** Two processes on one folder destroy rows silently, so the second one stops with a sentence that names the first. */
export function lockDirectory(directory: string): () => void {
  const holder = join(directory, 'lock.pid')
  const unlock = takeLock(join(directory, 'lock'))
  if (!unlock)
    throw new Error(
      `The data in ${directory} is in use by process ${readFileSync(holder, 'utf8')}: stop that one first.`,
    )
  writeFileSync(holder, String(process.pid))
  return unlock
}
