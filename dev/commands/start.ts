// `npm start [link]`: builds what changed, starts the local service and opens the window.
// When Talvek already runs, it hands the link over and exits.
import { spawn } from 'node:child_process'

import { buildTalvek, configuredBackend, takeBuild } from '../build.ts'
import { prepareRuntime, runtimeCommand } from '../runtime/index.ts'
import { startServiceProcess } from '../service-process.ts'

const links = process.argv.slice(2)
// The self-check looks at the page alone: it needs no service and leaves a running Talvek in peace.
const selfCheck = process.env.RUVO_DESKTOP_SMOKE === '1'

process.on('uncaughtException', (error) => {
  console.error(error.message) // a person reads this, not a programmer
  process.exit(1)
})

const free = takeBuild()
if (free) {
  if (selfCheck) free()
  prepareRuntime()
  let backend = configuredBackend()
  if (!selfCheck) backend ??= await startServiceProcess()
  await buildTalvek(backend)
}

const { command, args, env } = runtimeCommand()
const shell = spawn(command, [...args, ...links], { stdio: 'inherit', env: { ...process.env, ...env } })
for (const signal of ['SIGTERM', 'SIGHUP'] as const) process.on(signal, () => shell.kill(signal))
process.on('SIGINT', () => {}) // the terminal tells the shell too, and this process ends with it
shell.on('exit', (code, signal) => process.exit(code ?? (signal ? 130 : 0)))
