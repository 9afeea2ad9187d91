import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/** Two processes on one folder destroy rows silently, so the second one stops with a sentence that names the first. */
export async function lockDirectory(directory: string): Promise<() => Promise<void>> {
  await mkdir(directory, { recursive: true })
  const path = `${directory.replace(/[/\\]+$/, '')}.lock`
  for (let attempt = 0; attempt < 2; attempt++) {
    try {
      await writeFile(path, String(process.pid), { flag: 'wx' })
      return () => rm(path, { force: true })
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
      const holder = Number(await readFile(path, 'utf8').catch(() => ''))
      if (holder && isAlive(holder)) {
        throw new Error(`The data in ${directory} is in use by process ${holder}: stop that one first.`)
      }
      await rm(path, { force: true })
    }
  }
  throw new Error(`The lock ${join(path)} could not be taken.`)
}

function isAlive(pid: number) {
  try {
    process.kill(pid, 0)
    return true
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}
