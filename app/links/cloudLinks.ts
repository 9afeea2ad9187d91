import type { App, WebContents } from 'electron'
import { channels } from '../../src/lib/bridge.ts'
import type { AnswerCall } from '../trust/calls.ts'

const NAME = '[a-z][a-z0-9_]{4,31}'
const ROUTE = new RegExp(`^(/bots|/channels/new|/[bc]/${NAME}|/j/[0-9a-f-]{36})$`)

/** The page of the interface that a link names; null for everything that isn't exactly such a link. */
export function cloudRoute(value: string, webDomain: string): string | null {
  if (!URL.canParse(value)) return null
  const { protocol, host, pathname, username, password, href } = new URL(value)
  if (username || password || /[?#]/.test(href)) return null
  let path: string
  if (protocol === 'talvek:') path = `/${host}${pathname}`.replace(/^\/+/, '/')
  else if (protocol === 'https:' && host === webDomain) path = pathname
  else return null
  return ROUTE.test(path) ? path : null
}

/** Links from outside. The last one waits until the page takes it, which may not have loaded yet. */
export function installCloudLinks(options: {
  app: Pick<App, 'on'>
  answer: AnswerCall
  webDomain: string
  page: () => Pick<WebContents, 'send'> | undefined
  showWindow: () => void
}) {
  let pending: string | null = null

  function accept(value: string) {
    const route = cloudRoute(value, options.webDomain)
    if (!route) return false
    pending = route
    options.page()?.send(channels.cloudLink, route)
    options.showWindow()
    return true
  }

  options.app.on('open-url', (event, url) => {
    if (accept(url)) event.preventDefault()
  })
  options.answer<string | null>(
    channels.takeCloudLink,
    () => null,
    () => {
      const route = pending
      pending = null
      return route
    },
  )
  return accept
}
