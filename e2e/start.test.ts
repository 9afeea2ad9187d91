// The command that a newcomer types first, in the form that looks at the page and ends.
import { spawn } from 'node:child_process'
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'

test('npm start builds Talvek and brings up its first screen', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'talvek-start-'))
  // Runs the script with the same Node that runs the test. Errors go straight to the test's own
  // output, while stdout is kept for reading.
  const start = spawn(process.execPath, ['dev/run.js', 'start'], {
    cwd: fileURLToPath(new URL('..', import.meta.url)),
    env: { ...process.env, RUVO_DESKTOP_SMOKE: '1', TALVEK_APP_DATA: userData, TALVEK_HEADLESS: '1' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // Reading lasts until stdout closes. If the line is missing, the empty object fails the
  // comparison below instead of breaking the parser.
  const said = /^RUVO_DESKTOP_SMOKE=(.*)$/m.exec(await text(start.stdout))
  expect(JSON.parse(said?.[1] ?? '{}')).toMatchObject({
    hasContent: true,
    hasDesktopBridge: true,
    hasLaunchOverlay: false,
  })
  expect(readdirSync(userData)).toEqual([])
  rmSync(userData, { recursive: true })
})
