// Somebody who switches the camera off sends black pictures, and nothing else tells of it.
const LOOKS_EVERY_MS = 500
const SIDE_PX = 8
/** Cameras see more than that in any dark room. */
const DARKEST = 3

/** Tells when there is something to see, and when the pictures are black again. The answer ends it. */
export function watchDarkness(video: HTMLVideoElement, changed: (isDark: boolean) => void): () => void {
  const canvas = new OffscreenCanvas(SIDE_PX, SIDE_PX)
  const sight = canvas.getContext('2d', { willReadFrequently: true, alpha: false })!
  let wasDark: boolean | undefined
  function look() {
    if (video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) return
    sight.drawImage(video, 0, 0, SIDE_PX, SIDE_PX)
    const { data } = sight.getImageData(0, 0, SIDE_PX, SIDE_PX)
    const isDark = data.every((value, index) => index % 4 === 3 || value <= DARKEST)
    if (isDark !== wasDark) changed(isDark)
    wasDark = isDark
  }
  const timer = setInterval(look, LOOKS_EVERY_MS)
  video.addEventListener('loadeddata', look)
  return () => {
    clearInterval(timer)
    video.removeEventListener('loadeddata', look)
  }
}
