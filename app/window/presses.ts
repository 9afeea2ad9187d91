import type { WebContents } from 'electron'

const COUNTS_MS = 5_000

/**
 * Whether the page may send somebody to another program. It may, as long as it is alone; an embedded player could
 * open one advertisement after the other, so once there is a frame each press is good for one.
 */
export function watchPresses(page: WebContents) {
  let pressed = -Infinity
  page.on('before-mouse-event', (_, { type }) => {
    if (type === 'mouseDown') pressed = performance.now()
  })
  page.on('before-input-event', (_, { type }) => {
    if (type === 'keyDown') pressed = performance.now()
  })
  return {
    allowOne() {
      const isRecent = performance.now() - pressed < COUNTS_MS
      pressed = -Infinity
      return isRecent || page.mainFrame.framesInSubtree.length === 1
    },
  }
}
