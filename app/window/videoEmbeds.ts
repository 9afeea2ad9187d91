/*
 * Rewrites the referer of video player frames in one page, and answers other requests in that
 * address range with their headers as they were.
 */
import type { WebContents } from 'electron'

const PLAYER = 'https://www.youtube.com/embed/'

/**
 * Eleven characters must be followed by the end or a `?`, so `<id>?autoplay=1` passes and
 * `<id>/../../account` does not.
 */
const isVideo = (url: string) => url.startsWith(PLAYER) && /^[\w-]{11}(\?|$)/.test(url.slice(PLAYER.length))

/** The video player refuses a page on this machine, so its frames name the application instead. */
export function installVideoEmbeds(page: WebContents, appId: string) {
  page.session.webRequest.onBeforeSendHeaders({ urls: [`${PLAYER}*`] }, (details, answer) => {
    const ours = details.webContents === page && details.resourceType === 'subFrame' && isVideo(details.url)
    answer({ requestHeaders: ours ? withReferer(details.requestHeaders, appId) : details.requestHeaders })
  })
}

/**
 * Keys that differ in case would both survive in an object, so the old one is dropped first.
 */
const withReferer = (headers: Record<string, string>, appId: string) => ({
  ...Object.fromEntries(Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'referer')),
  Referer: `https://${appId}/`,
})
