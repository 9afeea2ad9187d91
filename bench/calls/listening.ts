// When a page first hears another one, whoever made the connection.
import type { Page } from 'playwright-core'

/** Milliseconds since 1970: two windows of one computer share this clock. */
type Moment = number

/** In the page: when each voice began, since the list was emptied last. */
declare const voices: Moment[]

/** From the next loading on. */
export const noteVoices = (page: Page) => page.addInitScript(listen)

export const listenAnew = (page: Page) => page.evaluate(() => void (voices.length = 0))

/** Waits until so many others are heard, and tells since when. */
export async function heardSince(page: Page, count = 1): Promise<Moment> {
  const last = await page.waitForFunction((wanted) => voices[wanted - 1], count)
  return last.jsonValue()
}

function listen() {
  const voices: number[] = []
  Object.assign(globalThis, { voices })

  /** The made-up microphone beeps twice a second: what counts is the first played frame of a voice that has sound. */
  async function follow(receiver: RTCRtpReceiver) {
    let since: number | undefined
    while (receiver.track.readyState === 'live') {
      const [source] = receiver.getSynchronizationSources()
      if (source) since ??= source.timestamp
      if (since && source?.audioLevel) return voices.push(since)
      await new Promise((done) => setTimeout(done, 2))
    }
    return undefined
  }
  const Native = RTCPeerConnection
  globalThis.RTCPeerConnection = class extends Native {
    constructor(...options: ConstructorParameters<typeof Native>) {
      super(...options)
      this.addEventListener('track', ({ receiver }) => void follow(receiver))
    }
  }
}
