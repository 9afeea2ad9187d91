// What the browser itself says about the frames of the window's page: which there are and where they are now.
import type { Session } from './protocol.ts'

export type Frame = Pick<Electron.WebFrameMain, 'url'> & { readonly id: string; readonly session?: Session }
export type MainFrame = Frame & { readonly framesInSubtree: readonly Frame[] }
/** One script world of one frame: where a text came from, and where an answer goes. */
export type World = { frame: Frame; name: string; session: Session; contextId: number; isOpen: boolean }
export type Frames = ReturnType<typeof createFrames>

export function createFrames({
  tell,
  heard,
  worldOpened,
}: {
  /** The function through which scripts speak to the layer. */
  tell: string
  heard: (text: string, from: World) => void
  worldOpened: (world: World) => void
}) {
  const frames = new Map<string, { id: string; url: string; session?: Session }>()
  const main = {
    id: '',
    url: '',
    get framesInSubtree() {
      return [...frames.values()]
    },
  }
  let ignored = ''

  function frameOf(id: string) {
    let frame = frames.get(id)
    if (!frame) frames.set(id, (frame = { id, url: '' }))
    return frame
  }

  return {
    main: main as MainFrame,
    /** Names the main frame, once the browser has opened the page. */
    begin(mainId: string, startPage: string) {
      main.id = mainId
      ignored = startPage
      frames.set(mainId, main)
    },
    get: (id: string): Frame | undefined => frames.get(id),
    find: (test: (frame: Frame) => boolean): Frame | undefined => [...frames.values()].find(test),
    watch(session: Session) {
      const worlds = new Map<number, World>()
      session.on('Page.frameNavigated', ({ frame: { id, url } }) => {
        Object.assign(frameOf(id), { url, session })
      })
      session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
        frameOf(frameId).url = url
      })
      session.on('Page.frameDetached', ({ frameId, reason }) => {
        if (reason === 'swap') return // it goes on in another process
        frameOf(frameId).url = ''
        frames.delete(frameId)
      })
      session.on('Runtime.executionContextCreated', ({ context: { id, name, auxData } }) => {
        const frameId = (auxData as { frameId?: string } | undefined)?.frameId
        if (!frameId) return // a worker's, now and then
        const world = {
          frame: frameOf(frameId),
          name,
          session,
          contextId: id,
          isOpen: true,
        }
        worlds.set(id, world)
        if (world.frame.url !== ignored) worldOpened(world)
      })
      // A world ends with its document, so nothing that an earlier page said counts for the one that follows it.
      const close = (id: number) => {
        worlds.get(id)!.isOpen = false
        worlds.delete(id)
      }
      session.on(
        'Runtime.executionContextDestroyed',
        ({ executionContextId: id }) => worlds.has(id) && close(id),
      )
      session.on('Runtime.executionContextsCleared', () => [...worlds.keys()].forEach(close))
      session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
        const world = worlds.get(executionContextId)
        if (name === tell && world) heard(payload, world)
      })
    },
  }
}
