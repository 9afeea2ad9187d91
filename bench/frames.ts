// How long people wait for a picture.
import type { Page } from 'playwright-core'

/** In the page. */
declare const frames: { last: Promise<number>; follow: (type: string, sign?: string, text?: string) => void }

/** Once for each loading of the page, before `timeOf`. */
export const noteFrames = (page: Page) => page.evaluate(install)

/**
 * Milliseconds from the event that the act causes to the end of the first frame that holds what `sign` selects, if need
 * be with a certain text in it.
 */
export async function timeOf(
  page: Page,
  type: string,
  act: () => Promise<void>,
  sign?: string,
  text?: string,
) {
  await page.evaluate(
    ([event, selector, words]) => frames.follow(event!, selector, words),
    [type, sign, text],
  )
  await act()
  return page.evaluate(() => frames.last)
}

function install() {
  const frames = {
    last: Promise.resolve(0),
    follow(type: string, sign = 'body', text?: string) {
      frames.last = new Promise((resolve) => {
        const note = ({ timeStamp }: Event) => {
          const look = () => {
            const isThere = text
              ? [...document.querySelectorAll(sign)].some((one) => one.textContent.includes(text))
              : document.querySelector(sign)
            if (!isThere) return void requestAnimationFrame(look)
            // A message that is sent before the frame is drawn arrives after it.
            const { port1, port2 } = new MessageChannel()
            port1.addEventListener('message', () => resolve(performance.now() - timeStamp))
            port1.start()
            port2.postMessage(null)
          }
          requestAnimationFrame(look)
        }
        addEventListener(type, note, { capture: true, once: true })
      })
    },
  }
  Object.assign(globalThis, { frames })
}
