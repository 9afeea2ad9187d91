// The start that people see every day: they are signed in, and Talvek opens with the chat they left.
import { gzipSync } from 'node:zlib'
import { relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { LAUNCH_OVERLAY_ID } from '../src/lib/bridge.ts'
import { openWorld, register, type World } from './world.ts'

/** What may be loaded before the chat stands: everything else waits until somebody needs it. */
export const MOST_KB = 250

/** Notes the first frame in which the launch screen is gone and the chat shows its messages. */
const notesItsTime = `<script>
  requestAnimationFrame(function look() {
    const isThere = document.querySelector('[role=feed] [data-bubble]') && !document.getElementById('${LAUNCH_OVERLAY_ID}')
    if (isThere) globalThis.thereAt = performance.now()
    else requestAnimationFrame(look)
  })
</script>`

export type Restart = {
  /** From launching the shell until the chat was drawn. */
  ms: number
  /** Scripts and styles that the page had asked for by then. */
  files: string[]
}

export async function openRestarts() {
  const world = await openWorld({ head: notesItsTime })
  await writeToEachOther(world)
  return {
    async restart(): Promise<Restart> {
      const start = Date.now()
      const { page, quit } = await world.openPerson('anna')
      await page.waitForFunction(() => 'thereAt' in globalThis)
      const { at, files } = await page.evaluate(() => {
        const { thereAt } = globalThis as unknown as { thereAt: number }
        const asked = performance.getEntriesByType('resource').filter(({ startTime }) => startTime <= thereAt)
        return {
          at: performance.timeOrigin + thereAt,
          files: asked.map(({ name }) => new URL(name).pathname),
        }
      })
      await quit()
      return { ms: at - start, files: [...new Set(files)].filter((file) => /\.(js|css)$/.test(file)) }
    },
    /** What these files weigh, packed as they would travel, and what is in them: the heaviest first. */
    weigh: (files: readonly string[]) => weigh(world, files),
    close: world.close,
  }
}

async function writeToEachOther(world: World) {
  const [anna, boris] = await Promise.all([world.openPerson('anna'), world.openPerson('boris')])
  await Promise.all([
    register(anna.page, { login: 'anna2026', password: 'anna-password', name: 'Анна' }),
    register(boris.page, { login: 'bear', password: 'boris-password', name: 'Борис' }),
  ])
  await anna.page.getByTestId('desktop-conversation-sidebar').waitFor()
  await anna.page.getByRole('button', { name: /Найти своих|Find/ }).click()
  await anna.page.locator('input:focus').fill('bear')
  await anna.page.getByTestId('desktop-people-panel').getByRole('listitem').getByRole('button').click()
  for (let count = 1; count <= 12; count++) {
    await anna.page.locator('textarea:focus').fill(`Привет № ${count}`)
    await anna.page.keyboard.press('Enter')
  }
  await boris.page.getByText('Привет № 12').first().waitFor()
  await Promise.all([anna.quit(), boris.quit()])
}

const root = fileURLToPath(new URL('..', import.meta.url))

function weigh({ built }: World, files: readonly string[]) {
  const outputs = [built].flat().flatMap((result) => ('output' in result ? result.output : []))
  const modules: { name: string; kB: number }[] = []
  let total = 0
  for (const output of outputs) {
    if (!files.includes(`/${output.fileName}`)) continue
    const kB = gzipSync(output.type === 'chunk' ? output.code : output.source).length / 1000
    total += kB
    if (output.type === 'asset') modules.push({ name: output.fileName, kB })
    else {
      const parts = Object.entries(output.modules).filter(([, part]) => part.renderedLength > 0)
      const length = parts.reduce((sum, [, part]) => sum + part.renderedLength, 0)
      for (const [id, part] of parts)
        modules.push({ name: relative(root, id), kB: (kB * part.renderedLength) / length })
    }
  }
  return { kB: total, modules: modules.toSorted((a, b) => b.kB - a.kB) }
}
