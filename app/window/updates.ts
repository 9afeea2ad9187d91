import type { AppUpdater } from 'electron-updater'

export type Updates = ReturnType<typeof createUpdates>

/** Updates download by themselves and install at a quit that disturbs nobody. */
export function createUpdates(options: {
  onChange: () => void
  notify: (notice: { title: string; body: string }) => void
  /** The next closing of the window is meant, also when the updater closes it before the application quits. */
  setQuitting: (quitting: boolean) => void
}) {
  let updater: AppUpdater | undefined
  let busy = true // until the page has said otherwise
  let checking = false
  let downloaded: { version: string } | undefined
  let armed = false
  let restarting = false

  /**
   * The updater prepares "install on quit" only at the end of a download, and only if it is allowed at that
   * moment. Downloading again finds the finished file and prepares it now. A download that is just ending is
   * handed back as it is, hence the repetition.
   */
  function arm() {
    if (busy || !downloaded || armed || !updater) return
    updater.downloadUpdate().then(arm, () => {}) // told by the updater's error event
  }

  function setChecking(value: boolean) {
    checking = value
    options.onChange()
  }

  async function check() {
    if (!updater || checking) return
    setChecking(true)
    try {
      const found = await updater.checkForUpdates()
      found?.downloadPromise?.catch(() => {}) // told by the updater's error event
    } catch (error) {
      console.warn('Talvek update check failed:', messageOf(error))
    }
    setChecking(false)
  }

  return {
    state: () => ({ busy, checking, downloaded: downloaded !== undefined }),
    check,

    setBusy(value: boolean) {
      if (busy === value) return
      busy = value
      if (updater) updater.autoInstallOnAppQuit = !busy
      arm()
      options.onChange()
    },

    /** Only packaged applications have an updater. */
    configure(given: AppUpdater) {
      updater = given
      updater.logger = null // it would tell every step, and each failure twice
      updater.autoDownload = true
      updater.autoInstallOnAppQuit = !busy
      updater.disableDifferentialDownload = true // the host serves whole signed archives, without ranges
      for (const event of ['update-not-available', 'update-available', 'download-progress'] as const)
        updater.on(event, options.onChange)
      updater.on('checking-for-update', options.onChange)
      updater.on('update-downloaded', ({ version }) => {
        armed = !busy
        if (downloaded?.version === version) return
        downloaded = { version }
        options.onChange()
        const what = version ? `Версия ${version} загрузилась.` : 'Обновление загрузилось.'
        options.notify({
          title: 'Talvek готов к обновлению',
          body: `${what} Перезапустите приложение, когда будет удобно.`,
        })
      })
      updater.on('error', (error) => {
        if (restarting) options.setQuitting(false)
        restarting = false
        if (!checking) console.warn('Talvek updater error:', messageOf(error)) // a failed check tells of itself
        setChecking(false)
      })
      setTimeout(() => void check(), 10_000).unref()
    },

    restart() {
      if (busy || !downloaded || !updater) return
      restarting = true
      options.setQuitting(true)
      updater.quitAndInstall()
    },
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
