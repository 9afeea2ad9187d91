/*
 * Times how long the desktop shell takes from launch until its page is there, by turns with an
 * empty page in the same runtime. A script put into the page notes the moment, and timeToOpen
 * subtracts the time of launch from it. The two signed-in figures share one series of restarts,
 * which also yields the weight of the code loaded; the plain start runs a series of its own.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildShell } from '../app/build.ts'
import { buildPage } from '../dev/build.ts'
import { MOST_KB, openRestarts } from '../e2e/restart.ts'
import { openWindow } from '../e2e/window.ts'
import { LAUNCH_OVERLAY_ID } from '../src/lib/bridge.ts'
import { median, type Bench } from './bench.ts'
import { emptyShell } from './emptyShell.ts'

const RUNS = 7

/** Notes the moment at which the launch screen gives way, or at which a page without one has loaded. */
const notesItsTime = `<script>
  const note = () => (globalThis.thereAt = performance.timeOrigin + performance.now())
  addEventListener('load', () => {
    if (!document.getElementById('${LAUNCH_OVERLAY_ID}')) return note()
    new MutationObserver((_, observer) => {
      if (document.getElementById('${LAUNCH_OVERLAY_ID}')) return
      observer.disconnect()
      note()
    }).observe(document.body, { childList: true })
  })
</script>`

async function timeToOpen(main: string) {
  // Wall-clock time, because the page notes performance.timeOrigin + performance.now(), which also
  // counts milliseconds since 1970. performance.now() alone starts from a different zero in each
  // process.
  const start = Date.now()
  const window = await openWindow({ main })
  // thereAt is undefined until the page's script sets it, so this waits for the moment and then
  // reads the time noted, not the time at which the wait ended.
  const there = await window.page.waitForFunction(() => (globalThis as { thereAt?: number }).thereAt)
  const time = Number(await there.jsonValue()) - start
  await window.quit()
  rmSync(window.userData, { recursive: true, force: true })
  return time
}

const start: Bench = {
  name: 'start',
  limit:
    'from launching the shell to the launch screen gone: at most 1.5 × the same runtime with an empty page',
  async run() {
    const folder = mkdtempSync(join(tmpdir(), 'talvek-start-'))
    const index = join(folder, 'desktop-dist/index.html')
    await Promise.all([
      buildShell({ outDir: join(folder, 'app') }),
      buildPage(null, { outDir: join(folder, 'desktop-dist') }),
    ])
    // Needs the finished index.html, hence after both builds. The script goes first in the head so
    // that it listens before the load event fires. The replacement is a function because a `$` in
    // a replacement string can have a special meaning.
    writeFileSync(
      index,
      readFileSync(index, 'utf8').replace('<head>', () => `<head>${notesItsTime}`),
    )
    writeFileSync(join(folder, 'empty.mjs'), emptyShell(notesItsTime))

    const measured: number[] = []
    const reference: number[] = []
    // Taking turns spreads a slow spell of the machine over both series.
    for (let run = 0; run < RUNS; run++) {
      measured.push(await timeToOpen(join(folder, 'app/main.js')))
      reference.push(await timeToOpen(join(folder, 'empty.mjs')))
    }
    rmSync(folder, { recursive: true })
    return { measured: median(measured), reference: median(reference), unit: 'ms', atMost: 1.5 }
  },
}

/** The start of every day, once for both of its figures. */
let restarts: ReturnType<typeof compareRestarts> | undefined

async function compareRestarts() {
  const folder = mkdtempSync(join(tmpdir(), 'talvek-start-'))
  const empty = join(folder, 'empty.mjs')
  writeFileSync(empty, emptyShell(notesItsTime))
  const people = await openRestarts()
  const measured: number[] = []
  const reference: number[] = []
  // Replaced on every run, so the weight is that of the last restart.
  let files: string[] = []
  for (let run = 0; run < RUNS; run++) {
    const restart = await people.restart()
    measured.push(restart.ms)
    ;({ files } = restart)
    reference.push(await timeToOpen(empty))
  }
  const load = people.weigh(files)
  await people.close()
  rmSync(folder, { recursive: true })
  return { measured: median(measured), reference: median(reference), load }
}

const restart: Bench = {
  name: 'signed-in restart',
  limit:
    'from launching the shell to the chat that one left: at most 1.5 × the same runtime with an empty page',
  async run() {
    // Keeps the promise rather than its result: whichever of the two benches runs first starts the
    // series, and the other awaits the same one, even while it is under way. If the series fails,
    // both fail.
    const { measured, reference } = await (restarts ??= compareRestarts())
    return { measured, reference, unit: 'ms', atMost: 1.5 }
  },
}

const firstLoad: Bench = {
  name: 'signed-in restart, loaded',
  limit: `JavaScript and CSS before that chat stands: at most ${MOST_KB} kB gzip`,
  async run() {
    const { load } = await (restarts ??= compareRestarts())
    // With atMost 1 the reference is a plain ceiling: exactly MOST_KB still passes.
    return { measured: load.kB, reference: MOST_KB, unit: 'kB', atMost: 1, made: madeOf(load.modules) }
  },
}

/** By package and by room, the heaviest first. */
function madeOf(modules: Awaited<ReturnType<typeof compareRestarts>>['load']['modules']) {
  const sums = new Map<string, number>()
  for (const { name, kB } of modules) {
    const place = /(?<=node_modules\/)(@[^/]+\/)?[^/]+|^src\/\w+\/\w+|[^/]+$/.exec(name)![0]
    sums.set(place, (sums.get(place) ?? 0) + kB)
  }
  const heaviest = [...sums].toSorted(([, a], [, b]) => b - a).slice(0, 30)
  return heaviest.map(([place, kB]) => `${place} ${kB.toFixed(1)}`)
}

export default [start, restart, firstLoad]
