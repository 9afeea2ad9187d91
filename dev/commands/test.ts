// `npm test`: every check there is. `npm test -- rules`, `service` or `windows` runs the tests of one kind, any other
// word those whose path contains it.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { prepareRuntime } from '../runtime/index.ts'
import { testsByKind } from '../tests.ts'

const tests = testsByKind()
const isKind = (word: string) => word in tests
const words = process.argv.slice(2)
const [kinds, filters] = [words.filter(isKind), words.filter((word) => !isKind(word))]
const reports = mkdtempSync(join(tmpdir(), 'talvek-test-'))
const total = { passed: 0, failed: 0, skipped: 0 }

function run(command: string, ...args: string[]) {
  const shell = process.platform === 'win32' && command !== process.execPath
  return spawnSync(command, args, { stdio: 'inherit', shell }).status === 0
}

/** A tool that only says yes or no counts as one check. */
function check(name: string, command: string, ...args: string[]) {
  console.log(`\n${name}`)
  const passed = run(command, ...args)
  total[passed ? 'passed' : 'failed'] += 1
  console.log(`${name}: ${passed ? 'fine' : 'failed'}`)
}

function runTests(kind: string, files: string[]) {
  console.log(`\n${kind}`)
  if (kind === 'windows') prepareRuntime() // one may have to be installed first, which takes longer than a test may
  const report = join(reports, `${kind}.json`)
  const passed = run(
    process.execPath, // without a shell, whose lines may be too short for all these names
    'node_modules/vitest/vitest.mjs',
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...files,
  )
  try {
    const { numPassedTests, numFailedTests, numPendingTests } = JSON.parse(readFileSync(report, 'utf8'))
    total.passed += numPassedTests
    total.skipped += numPendingTests
    // A file that can't even be loaded holds no failed test, yet the run failed.
    total.failed += passed ? numFailedTests : Math.max(numFailedTests, 1)
  } catch {
    total.failed += 1
  }
}

if (!words.length) {
  check('types', 'tsc', '-p', '.')
  check('lint', 'oxlint', '--type-aware', '--deny-warnings')
  check('formatting', 'prettier', '--check', '--log-level=warn', '.')
}
for (const [kind, files] of Object.entries(tests)) {
  if (kinds.length && !kinds.includes(kind)) continue
  const chosen = files.filter((path) => !filters.length || filters.some((word) => path.includes(word)))
  if (chosen.length) runTests(kind, chosen)
}
rmSync(reports, { recursive: true })

if (total.skipped) console.log(`\n${total.skipped} skipped: this machine lacks what they need`)
console.log(`\n${total.passed} passed, ${total.failed} failed`)
process.exitCode = total.failed ? 1 : 0
