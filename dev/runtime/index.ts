// How the shell is started on this machine: in Electron where its binary is present, else in the stand-in.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

import { installChromium } from './find-chromium.ts'

const root = fileURLToPath(new URL('../..', import.meta.url))

type RuntimeCommand = { command: string; args: string[]; env: Record<string, string> }

/** Fetches what the window needs and this machine lacks: Electron on macOS and Windows, Chromium elsewhere. */
export function prepareRuntime() {
  if (findElectron()) return
  if (process.platform === 'linux') return void installChromium()
  console.log('Fetching Electron…')
  const { status } = spawnSync(process.execPath, [join(root, 'node_modules/electron/install.js')], {
    stdio: 'inherit',
  })
  if (status !== 0) throw new Error('Electron could not be fetched. Check the network and try again.')
}

/** The command that runs `build/app/main.js`; the shell's own arguments follow `args`. */
export function runtimeCommand(): RuntimeCommand {
  const electron = findElectron()
  if (electron) return { command: electron, args: [root], env: {} }
  if (process.platform !== 'linux') throw new Error('Electron is missing.')
  return standIn(join(root, 'build/app/main.js'))
}

/** Runs a shell's main file on Chromium, whether or not Electron is present. */
export function standIn(main: string): RuntimeCommand {
  const register = fileURLToPath(new URL('./register.ts', import.meta.url))
  const env = { NODE_COMPILE_CACHE: join(root, 'build/compiled') } // a start is a third of a second faster
  return { command: process.execPath, args: ['--import', register, main], env }
}

function findElectron(): string | undefined {
  if (process.env.ELECTRON_PATH) return process.env.ELECTRON_PATH
  const folder = join(root, 'node_modules/electron')
  const name = join(folder, 'path.txt') // written by the package's own installation, beside the binary
  const binary = existsSync(name) && join(folder, 'dist', readFileSync(name, 'utf8'))
  return binary && existsSync(binary) ? binary : undefined
}
