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
      await keepOutside(platform, context)
      const page = await context.newPage()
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

/** The browser may stand inside somebody's network: no page gets to look around there. */
const keepOutside = (platform: Platform, context: BrowserContext) =>
  context.route('**/*', async (route) => {
    const { protocol, hostname } = new URL(route.request().url())
    const isOpen = protocol === 'https:' || !!platform.setting('TALVEK_LOCAL_ADDRESSES')
    const number =
      isOpen && (await numberOf(platform, hostname.replace(/^\[|\]$/g, '')).catch(() => undefined))
    await (number ? route.continue() : route.abort('blockedbyclient')).catch(() => {})
  })
