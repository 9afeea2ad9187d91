// `npm start [link]`: builds what changed, starts the local service and opens the window.
// When Talvek already runs, it hands the link over and exits.
import { spawn, type ChildProcess } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

import { buildTalvek, configuredBackend } from '../build.ts'
import { prepareRuntime, runtimeCommand } from '../runtime/index.ts'
import { startServiceProcess } from '../service-process.ts'

const links = process.argv.slice(2)
// The self-check looks at the page alone: it needs no service and leaves a running Talvek in peace.
const selfCheck = process.env.RUVO_DESKTOP_SMOKE === '1'
const running = new URL('../../build/running', import.meta.url)

process.on('uncaughtException', (error) => {
  console.error(error.message) // a person reads this, not a programmer
  process.exit(1)
})

let service: ChildProcess | undefined
if (!someoneRuns()) {
  prepareRuntime()
  let backend = configuredBackend()
  if (!selfCheck) {
    mkdirSync(new URL('.', running), { recursive: true })
    writeFileSync(running, String(process.pid))
    process.on('exit', () => rmSync(running, { force: true }))
    if (!backend) ({ backend, process: service } = await startServiceProcess())
  }
  await buildTalvek(backend)
}

const { command, args, env } = runtimeCommand()
const shell = spawn(command, [...args, ...links], { stdio: 'inherit', env: { ...process.env, ...env } })
for (const signal of ['SIGTERM', 'SIGHUP'] as const) process.on(signal, () => shell.kill(signal))
process.on('SIGINT', () => {}) // the terminal tells the shell too, and this process ends with it
shell.on('exit', (code, signal) => {
  const status = code ?? (signal ? 130 : 0)
  if (!service || service.exitCode !== null) process.exit(status)
  service.once('exit', () => process.exit(status))
  service.kill()
})

function someoneRuns() {
  if (!existsSync(running)) return false
  try {
    process.kill(Number(readFileSync(running, 'utf8')), 0)
    return true
  } catch {
    return false
  }
}
