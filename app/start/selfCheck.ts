/*
 * Runs two scripts inside the page: one is polled until the page is ready, the other gathers facts
 * that go to stdout as a single JSON line. Environment variables add a screenshot and a test
 * notice.
 */
import { writeFileSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import { Notification } from 'electron'
import type { BrowserWindow } from 'electron'
import { LAUNCH_OVERLAY_ID } from '../../src/lib/bridge.ts'

/**
 * With no root element the comparison is `undefined > 0`, which is false, so polling goes on.
 */
const isReady = `document.getElementById('root')?.childElementCount > 0
  && !document.getElementById('${LAUNCH_OVERLAY_ID}')`

const report = `({
  title: document.title,
  hasContent: (document.getElementById('root')?.childElementCount ?? 0) > 0,
  hasRoot: document.getElementById('root') !== null,
  route: '/' + location.pathname.split('/')[1],
  hasLaunchOverlay: document.getElementById('${LAUNCH_OVERLAY_ID}') !== null,
  desktopPlatform: globalThis.ruvoDesktop?.platform,
  hasWebRtc: typeof RTCPeerConnection === 'function',
  hasMediaDevices: typeof navigator.mediaDevices?.getUserMedia === 'function',
  hasDesktopBridge: globalThis.ruvoDesktop !== undefined,
})`

/** Tells in one line whether the page came up, for machines that watch over builds. */
export async function runSelfCheck(window: BrowserWindow, env: NodeJS.ProcessEnv) {
  const page = window.webContents
  // Sixty tries with 100 ms between them give about six seconds. Running out is no error: the
  // report still follows and shows what was missing.
  for (let tries = 0; tries < 60 && !(await page.executeJavaScript(isReady)); tries++) await wait(100)
  const found: unknown = await page.executeJavaScript(report)
  if (env.RUVO_DESKTOP_SMOKE_SCREENSHOT)
    writeFileSync(env.RUVO_DESKTOP_SMOKE_SCREENSHOT, (await page.capturePage()).toPNG())
  process.stdout.write(`RUVO_DESKTOP_SMOKE=${JSON.stringify(found)}\n`)

  if (env.RUVO_DESKTOP_SMOKE_NOTIFICATION === '1' && Notification.isSupported()) {
    window.hide()
    const notice = new Notification({ title: 'Talvek', body: 'Проверка значка уведомлений', silent: true })
    notice.show()
    // The promise stays open for these eight seconds, so the notice can be seen before it is
    // closed.
    await wait(8_000)
    notice.close()
  }
}
