/*
 * Drives the header rewrite with a hand-made page instead of a running window. The stubbed session
 * calls the registered listener at once with one request, and the promise settles with the headers
 * the listener answers. Each row gives an address, facts laid over the default request, and the
 * referer expected afterwards.
 */
import type { WebContents } from 'electron'
import { expect, test } from 'vitest'
import { installVideoEmbeds } from './videoEmbeds.ts'

const VIDEO = 'https://www.youtube.com/embed/dQw4w9WgXcQ'
const OURS = 'https://org.talvek.messenger/'

test.each([
  ['a player in our page', VIDEO, {}, OURS],
  ['one with settings', `${VIDEO}?autoplay=1`, {}, OURS],
  ['a longer path', `${VIDEO}/../../account`, {}, 'http://127.0.0.1:20000/'],
  ['a name too short', VIDEO.slice(0, -1), {}, 'http://127.0.0.1:20000/'],
  ['a page of its own', VIDEO, { resourceType: 'mainFrame' }, 'http://127.0.0.1:20000/'],
  ['a player in another page', VIDEO, { webContents: {} }, 'http://127.0.0.1:20000/'],
])('%s names the right sender', async (_, url, facts, referer) => {
  const sent = await new Promise<{ requestHeaders: Record<string, string> }>((resolve) => {
    const page = {
      session: {
        webRequest: {
          // The address filter is ignored here, so the listener's own conditions decide each row.
          onBeforeSendHeaders(_filter: unknown, listener: (details: object, answer: typeof resolve) => void) {
            const requestHeaders = { referer: 'http://127.0.0.1:20000/', Accept: '*/*' }
            const details = { url, requestHeaders, resourceType: 'subFrame', webContents: page, ...facts }
            listener(details, resolve)
          },
        },
      },
    }
    installVideoEmbeds(page as unknown as WebContents, 'org.talvek.messenger')
  })
  // The request starts with `referer` and the replacement is spelled `Referer`; if both stayed,
  // two values would be found.
  const senders = Object.entries(sent.requestHeaders).filter(([name]) => name.toLowerCase() === 'referer')
  expect(senders.map(([, value]) => value)).toEqual([referer])
  expect(sent.requestHeaders.Accept).toBe('*/*')
})
