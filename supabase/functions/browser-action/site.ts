import type { BrowserContext, Page } from 'playwright-core'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { numberOf } from '../_platform/reach.ts'

const LOADING_MS = 30_000

/**
 * Opens a site in the browser that the operator has named, for as long as the work takes. Nothing of one visit is left for
 * the next.
 */
export async function visit<T>(
  platform: Platform,
  address: string,
  work: (page: Page) => Promise<T>,
  isOpen = outside(platform),
): Promise<T> {
  const at = platform.setting('TALVEK_BROWSER_URL')
  if (!at) throw new Refusal(400, 'К сервису пока не подключён браузер для агентов.')
  const { chromium } = await import('playwright-core') // large, and needed here alone
  const browser = await chromium.connectOverCDP(at).catch(() => {
    throw new Refusal(502, 'Браузер для агентов сейчас не отвечает.')
  })
  try {
    const context = await browser.newContext({
      locale: 'ru-RU',
      serviceWorkers: 'block',
      acceptDownloads: false,
    })
    try {
      await context.route('**/*', async (route) => {
        const mayGo = await isOpen(new URL(route.request().url()))
        await (mayGo ? route.continue() : route.abort('blockedbyclient')).catch(() => {})
      })
      const page = await context.newPage()
      context.on('page', (other) => void other.close().catch(() => {})) // nobody looks at a second window
      await guardRedirects(context, page, isOpen)
      await page.goto(address, { timeout: LOADING_MS }).catch(() => {
        throw new Refusal(400, 'Сайт не открылся.')
      })
      return await work(page)
    } finally {
      await context.close().catch(() => {})
    }
  } finally {
    await browser.close() // leaves it running: it is somebody else's
  }
}

type IsOpen = (url: URL) => Promise<boolean>

/**
 * The browser may stand inside somebody's network: no page gets to look around there. A name that turns private once it
 * was looked up leads nowhere either, for want of a certificate.
 */
const outside =
  (platform: Platform): IsOpen =>
  async ({ protocol, hostname }) =>
    (protocol === 'https:' || !!platform.setting('TALVEK_LOCAL_ADDRESSES')) &&
    numberOf(platform, hostname.replace(/^\[|\]$/g, '')).then(Boolean, () => false)

/** Routes see only where a request begins. Where a site sends it on to is seen here. */
async function guardRedirects(context: BrowserContext, page: Page, isOpen: IsOpen) {
  const session = await context.newCDPSession(page)
  session.on('Fetch.requestPaused', ({ requestId, request, redirectedRequestId }) => {
    const follow = async () => {
      const mayGo = !redirectedRequestId || (await isOpen(new URL(request.url)))
      await (mayGo
        ? session.send('Fetch.continueRequest', { requestId })
        : session.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' }))
    }
    void follow().catch(() => {}) // the page is gone
  })
  await session.send('Fetch.enable')
}
