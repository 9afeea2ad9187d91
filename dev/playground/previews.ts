import type { MountedMessenger } from '../../src/messaging/index.ts'

const cover = () => {
  const canvas = document.createElement('canvas')
  canvas.width = 320
  canvas.height = 180
  const paint = canvas.getContext('2d')!
  const sky = paint.createLinearGradient(0, 0, 320, 180)
  sky.addColorStop(0, '#7aa7d9')
  sky.addColorStop(1, '#f0c79a')
  paint.fillStyle = sky
  paint.fillRect(0, 0, 320, 180)
  return canvas.toDataURL()
}

/** Every page is about the same path; one whose address ends in "gone" can't be had. The page's `askedLinks` tells
 * which were asked for. */
export function madeUpPreviews(): MountedMessenger['previews'] {
  const askedLinks: string[] = []
  Object.assign(globalThis, { askedLinks })
  return {
    async getLinkPreview(url) {
      askedLinks.push(url)
      await new Promise((resolve) => setTimeout(resolve, 200))
      if (url.endsWith('gone')) return null
      return {
        url,
        title: 'Береговая тропа к маяку',
        description: '8,4 км, около трёх часов, две стоянки и родник у старой мельницы',
        siteName: 'Карта троп',
        isVideo: false,
        image: url.endsWith('plain') ? null : cover(),
      }
    },
    clearLinkPreviews: () => {},
    stop: () => {},
  }
}
