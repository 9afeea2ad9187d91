import { existsSync, mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { App } from 'electron'

export const APP_ID = 'org.talvek.messenger'

const modules = fileURLToPath(new URL('.', import.meta.url))

/** Gives the process its name and its own data folder, which decides about keys, storage and the one running instance. */
export function settleProfile(app: App, { selfCheck }: { selfCheck: boolean }) {
  // Whoever develops may open a second one beside the first.
  const chosen = app.isPackaged ? undefined : process.env.TALVEK_APP_DATA
  const userData = selfCheck
    ? mkdtempSync(join(app.getPath('temp'), 'ruvo-desktop-smoke-'))
    : join(chosen ?? app.getPath('appData'), 'talvek')
  mkdirSync(userData, { recursive: true }) // the next line refuses a folder that isn't there
  app.setPath('userData', userData)
  app.setPath('sessionData', userData)
  if (selfCheck)
    process.on('exit', () => {
      try {
        rmSync(userData, { recursive: true, force: true })
      } catch {} // the system clears its temporary folder some day
    })
  return userData
}

/** Built files that lie beside this module. */
export const besideModules = (name: string) => join(modules, name)

export const findWebRoot = (isPackaged: boolean) =>
  isPackaged ? besideModules('desktop-dist') : join(modules, '..', 'desktop-dist')

/** Icons lie among the application's resources when it is packaged, else beside this module. */
export function findIcon(name: string, isPackaged: boolean) {
  const resource = join(process.resourcesPath ?? modules, name)
  return isPackaged && existsSync(resource) ? resource : besideModules(name)
}
