// Runs the local service beside the application and tells when it answers. What keeps it from starting, it says itself.
import { spawn } from 'node:child_process'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'

import type { Backend } from './build.ts'

const MARK = 'TALVEK_SERVICE='

export async function startServiceProcess(): Promise<Backend> {
  const child = spawn(process.execPath, [fileURLToPath(new URL('service/main.ts', import.meta.url))], {
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'], // the service ends when this channel closes, however that happens
  })
  process.on('exit', () => child.kill())
  return new Promise((resolve, reject) => {
    child.once('exit', () => reject(new Error('The local service did not start.')))
    createInterface({ input: child.stdout! }).on('line', (line) => {
      if (line.startsWith(MARK)) resolve(JSON.parse(line.slice(MARK.length)))
      else console.log(line)
    })
  })
}
