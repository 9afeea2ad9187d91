/*
 * Runs the update logic against the real updater class, with the application, the network and the
 * installation replaced. `start` wires a fresh pair for each test, `updater.quit()` plays the
 * application's exit, and `installed` counts the installations that follow. Downloads finish
 * asynchronously, so tests check, then poll the state before they quit.
 */
import { createHash } from 'node:crypto'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { NsisUpdater } from 'electron-updater'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createUpdates } from './updates.ts'

let directory: string
// The updater's cache lies in here too, so a new folder for each test keeps one test's download
// out of the next.
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'talvek-updates-'))
  writeFileSync(
    join(directory, 'app-update.yml'),
    'provider: generic\nurl: http://updates.test\nupdaterCacheDirName: cache',
  )
})
afterEach(() => rmSync(directory, { recursive: true }))

const installer = Buffer.from('the new version')
/**
 * Hash and size are computed from the same buffer that the fake download writes, so the
 * description fits the file.
 */
const release = `version: 2.0.0
files:
  - url: talvek.exe
    sha512: ${createHash('sha512').update(installer).digest('base64')}
    size: ${installer.length}
`

/** The real updater of Windows, on an application and a release host that live in this test. */
class TestUpdater extends NsisUpdater {
  installed = 0
  quit = () => {}

  constructor() {
    // `this` can't be used before `super` returns, so the quit handler lands in a local variable.
    // `quit` reads it when called, which also works for a handler registered later.
    let atQuit: ((exitCode: number) => void) | undefined
    super(null, {
      version: '1.0.0',
      name: 'talvek',
      isPackaged: true,
      appUpdateConfigPath: join(directory, 'app-update.yml'),
      userDataPath: directory,
      baseCachePath: directory,
      whenReady: () => Promise.resolve(),
      relaunch() {},
      quit() {},
      onQuit: (handler) => (atQuit = handler),
    })
    this.quit = () => atQuit?.(0)
    Object.assign(this, {
      httpExecutor: {
        request: async () => release,
        download: async (_: URL, file: string) => writeFileSync(file, installer),
      },
    })
  }

  /**
   * Counts instead of starting an installer, and reports success.
   */
  protected override doInstall() {
    this.installed += 1
    return true
  }
}

function start() {
  const updater = new TestUpdater()
  const notify = vi.fn()
  const quitting: boolean[] = []
  const updates = createUpdates({ onChange() {}, notify, setQuitting: (value) => quitting.push(value) })
  updates.configure(updater)
  return { updater, updates, notify, quitting }
}

// Nothing here says that a call is running: until `setBusy(false)` arrives, the update is held
// back all the same.
test('an update that arrived during a call installs at the first quit after it, and not before', async () => {
  const { updater, updates, notify } = start()
  await updates.check()
  await vi.waitFor(() => expect(updates.state().downloaded).toBe(true))
  updater.quit()
  expect(updater.installed).toBe(0)
  updates.restart()
  expect(updater.installed).toBe(0)

  updates.setBusy(false)
  // Quits anew on each attempt, because the update may become ready to install only some time
  // after the call has ended.
  await vi.waitFor(() => {
    updater.quit()
    expect(updater.installed).toBe(1)
  })
  expect(notify).toHaveBeenCalledOnce()
  expect(notify.mock.calls[0][0].body).toContain('Версия 2.0.0 загрузилась.')
})

test('an update installs at quit also when the call ends just as the download does', async () => {
  const { updater, updates, notify } = start()
  // The microtask runs right after the code that gave the notice, so the call ends while the
  // download is still being dealt with.
  notify.mockImplementation(() => queueMicrotask(() => updates.setBusy(false)))
  await updates.check()
  await vi.waitFor(() => {
    updater.quit()
    expect(updater.installed).toBe(1)
  })
})

test('a call that begins after the download keeps the update back', async () => {
  const { updater, updates } = start()
  updates.setBusy(false)
  await updates.check()
  await vi.waitFor(() => expect(updates.state().downloaded).toBe(true))
  // Readiness reached earlier has to be withdrawn, or the quit below would install during the
  // call.
  updates.setBusy(true)
  updater.quit()
  expect(updater.installed).toBe(0)
})

test('a window that the updater closes may really close', async () => {
  const { updater, updates, quitting } = start()
  updates.setBusy(false)
  await updates.check()
  await vi.waitFor(() => expect(updates.state().downloaded).toBe(true))
  // Checks the order: the quitting flag must already be set when the updater starts closing
  // windows.
  updater.quitAndInstall = () => expect(quitting).toEqual([true])
  updates.restart()
  // A failed installation has to take the flag back, since the application then keeps running.
  updater.emit('error', new Error('disk full'))
  expect(quitting).toEqual([true, false])
})
