import desktopCss from './desktop.css?raw'
import macosCss from './desktop-macos.css?raw'
import { withLaunchScreen } from './launchScreen.ts'
import { startPageServer } from './server.ts'

/** Serves the page with the shell's own styles and the launch screen in it. `icon` is a PNG file's bytes. */
export function servePage(options: {
  webRoot: string
  userData: string
  platform: NodeJS.Platform
  icon: Buffer | undefined
}) {
  const css = options.platform === 'darwin' ? desktopCss + macosCss : desktopCss
  const logo = options.icon && `data:image/png;base64,${options.icon.toString('base64')}`
  return startPageServer({ ...options, dress: (html) => withLaunchScreen(html, { css, logo }) })
}
