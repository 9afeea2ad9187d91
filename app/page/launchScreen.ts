import { LAUNCH_OVERLAY_ID } from '../../src/lib/bridge.ts'
import { storageKeys } from '../../src/page/storage/keys.ts'
import launchCss from './launch.css?raw'

/** The page's own code comes too late for the first picture. */
const darkWhenChosen = `{
  const chosen = localStorage.getItem('${storageKeys.theme}')
  const dark = chosen === 'dark' || (chosen !== 'light' && matchMedia('(prefers-color-scheme: dark)').matches)
  document.documentElement.classList.toggle('dark', dark)
}`

/** Covers the page from its first paint until it says that it is ready. */
export function withLaunchScreen(html: string, { css, logo }: { css: string; logo: string | undefined }) {
  const image = logo ? `<img class="ruvo-launch-logo" src="${logo}" alt="">` : ''
  const screen = `<div id="${LAUNCH_OVERLAY_ID}" role="status" aria-label="Talvek">${image}<strong>Talvek</strong></div>`
  return html
    .replace(
      /<\/head>/i,
      (end) => `<script>${darkWhenChosen}</script><style>${css}\n${launchCss}</style>${end}`,
    )
    .replace(/<body[^>]*>/i, (start) => start + screen)
}
