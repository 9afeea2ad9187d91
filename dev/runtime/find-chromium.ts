// Finds the Chromium that the window runs in, or installs Debian's.
import { execFileSync, spawnSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

/** Debian's program itself: its launcher on the path spends a tenth of a second on extensions that we don't load. */
const DEBIAN = '/usr/lib/chromium/chromium'

/** `TALVEK_CHROMIUM` if it is set, else Debian's, else the first Chromium on the path. */
export function findChromium(): string | undefined {
  const chosen = process.env.TALVEK_CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  const names = folders.flatMap((folder) => [join(folder, 'chromium'), join(folder, 'chromium-browser')])
  const places = chosen ? [chosen] : [DEBIAN, ...names]
  return places.find((place) => {
    try {
      accessSync(place, constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}

/** Installs Debian's package where that is allowed; otherwise fails with the line that tells a person what to do. */
export function installChromium(): string {
  const found = findChromium()
  if (found) return found
  const manual = 'Talvek needs Chromium here: install the package "chromium" or name one in TALVEK_CHROMIUM.'
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).error) throw new Error(manual)
  console.log('Installing chromium…')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  try {
    execFileSync('apt-get', ['-qq', 'update'], { env, stdio: ['ignore', 'ignore', 'inherit'] })
    const packages = ['chromium', 'fonts-noto-color-emoji'] // without the font every emoji is an empty box
    execFileSync('apt-get', ['-qq', 'install', '-y', '--no-install-recommends', ...packages], {
      env,
      stdio: ['ignore', 'ignore', 'inherit'],
    })
  } catch (cause) {
    throw new Error(manual, { cause })
  }
  const installed = findChromium()
  if (!installed) throw new Error(manual)
  return installed
}
