import { LAUNCH_OVERLAY_ID } from '../../src/lib/bridge.ts'
import launchCss from './launch.css?raw'

/** Covers the page from its first paint until it says that it is ready. */
export function withLaunchScreen(html: string, { css, logo }: { css: string; logo: string | undefined }) {
  const image = logo ? `<img class="ruvo-launch-logo" src="${logo}" alt="">` : ''
  const screen = `<div id="${LAUNCH_OVERLAY_ID}" role="status" aria-label="Talvek">${image}<strong>Talvek</strong></div>`
  return html
    .replace(/<\/head>/i, (end) => `<style>${css}\n${launchCss}</style>${end}`)
    .replace(/<body[^>]*>/i, (start) => start + screen)
}
