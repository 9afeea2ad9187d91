// What the browser itself says about the frames of the window's page: which there are and where they are now.
import type { Session } from './chromium/protocol.ts'

export type Frame = Pick<Electron.WebFrameMain, 'url'> & { readonly id: string }
/** One document in one frame: it is gone as soon as the frame shows another one. */
export type Speaker = { frame: Frame; isCurrent(): boolean }
export type Frames = ReturnType<typeof createFrames>

export function createFrames({ announce }: { announce: string }) {
  const main = { id: '', url: '', document: '' }
  const frames = new Map<string, typeof main>()
  const speakers = new Map<string, PromiseWithResolvers<Speaker>>()

  function frameOf(id: string) {
    let frame = frames.get(id)
    if (!frame) frames.set(id, (frame = { id, url: '', document: '' }))
    return frame
  }

  function speakerOf(token: string) {
    let speaker = speakers.get(token)
    if (!speaker) speakers.set(token, (speaker = Promise.withResolvers()))
    return speaker
  }

  return {
    main: main as Frame,
    /** Names the main frame, once the browser has opened the page. */
    begin(mainId: string) {
      main.id = mainId
      frames.set(mainId, main)
    },
    get: (id: string): Frame | undefined => frames.get(id),
    find: (test: (frame: Frame) => boolean): Frame | undefined => [...frames.values()].find(test),
    /** Who announced this token; both the token and its socket may arrive first. */
    speaker: (token: string) => speakerOf(token).promise,

    watch(session: Session) {
      const contexts = new Map<number, string>()
      session.on('Page.frameNavigated', ({ frame: { id, url, loaderId } }) => {
        Object.assign(frameOf(id), { url, document: loaderId })
      })
      session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
        frameOf(frameId).url = url
      })
      session.on('Page.frameDetached', ({ frameId, reason }) => {
        if (reason === 'swap') return // it goes on in another process
        Object.assign(frameOf(frameId), { url: '', document: '' })
        frames.delete(frameId)
      })
      session.on('Runtime.executionContextCreated', ({ context }) => {
        contexts.set(context.id, (context.auxData as { frameId: string }).frameId)
      })
      session.on('Runtime.executionContextsCleared', () => contexts.clear())
      session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
        const frameId = contexts.get(executionContextId)
        if (name !== announce || !frameId) return
        const frame = frameOf(frameId)
        const { document } = frame
        speakerOf(payload).resolve({ frame, isCurrent: () => frame.document === document })
      })
    },
  }
}
