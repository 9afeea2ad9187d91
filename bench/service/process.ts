/*
 * Starts the service as a child process for a bench and hands back where to reach it, together
 * with a way to stop it. The child reports its address as one line of JSON on its output, while
 * the request to stop goes over the IPC channel.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'
import type { Service } from '../../dev/service/index.ts'

export type Reach = Pick<Service, 'url' | 'publicKey'>

const main = fileURLToPath(new URL('../../dev/service/main.ts', import.meta.url))

/** In a process of its own, as people run it. */
export async function startProcess(directory: string) {
  // Port 0 lets the system pick a free port, so the address is known only once the child has
  // printed it.
  const child = spawn(process.execPath, [main], {
    env: { ...process.env, TALVEK_SERVICE_DATA: directory, TALVEK_SERVICE_PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  })
  let said = ''
  for await (const line of createInterface({ input: child.stdout! })) {
    if (line.startsWith('TALVEK_SERVICE=')) {
      said = line.slice(15)
      break
    }
  }
  const reach = JSON.parse(said) as Reach
  return { ...reach, close: async () => (child.send('stop'), await once(child, 'exit')) }
}

export async function inFolder<T>(work: (directory: string) => Promise<T>) {
  const directory = await mkdtemp(join(tmpdir(), 'talvek-bench-'))
  try {
    return await work(directory)
  } finally {
    await rm(directory, { recursive: true, force: true })
  }
}
