// `npm run dev`: rebuilds what changes. The page then reloads itself at its one origin; the shell starts anew.
import { spawn, type ChildProcess } from 'node:child_process'
import { watch } from 'node:fs'
import { fileURLToPath } from 'node:url'

import { build, type Plugin } from 'vite'

import { buildShell } from '../../app/build.ts'
import { configuredBackend, forgetBuild, nameBackend, takeBuild } from '../build.ts'
import { prepareRuntime, runtimeCommand } from '../runtime/index.ts'
import { startServiceProcess } from '../service-process.ts'

process.env.NODE_ENV = 'development'
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => process.exit(0))

// The names in index.html carry the hashes of all files, so it differs exactly when anything does.
const reload: Plugin = {
  name: 'reload-when-rebuilt',
  transformIndexHtml: () => [
    {
      tag: 'script',
      injectTo: 'body',
      children: `let seen; setInterval(async () => {
        const page = await fetch('/').then((answer) => answer.text()).catch(() => seen)
        if (seen && page !== seen) location.reload()
        seen = page
      }, 400)`,
    },
  ],
}

if (!takeBuild()) {
  console.error('Talvek is running from this folder. Quit it first.')
  process.exit(1)
}
prepareRuntime()
forgetBuild() // other commands must not take what follows for theirs
nameBackend(configuredBackend() ?? (await startServiceProcess()))
await buildShell({ watch: true })
const watcher = await build({
  mode: 'development',
  logLevel: 'warn', // or each build would name its hundred files
  plugins: [reload],
  build: { watch: {} },
})
await new Promise<void>((resolve) => {
  if (!('on' in watcher)) return resolve()
  watcher.on('event', ({ code }) => {
    if (code !== 'END') return
    console.log('The page is built.')
    resolve()
  })
})

let shell: ChildProcess | undefined
let restarting = false
function startShell() {
  const { command, args, env } = runtimeCommand()
  shell = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } })
  shell.on('exit', (code) => {
    if (!restarting) process.exit(code ?? 0)
    restarting = false
    startShell()
  })
}
process.on('exit', () => shell?.kill())
startShell()

let rebuilt: NodeJS.Timeout | undefined
watch(fileURLToPath(new URL('../../build/app', import.meta.url)), () => {
  clearTimeout(rebuilt)
  rebuilt = setTimeout(() => {
    restarting = true
    shell?.kill()
  }, 300)
})
