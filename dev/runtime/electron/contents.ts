// `webContents`: the page in a window, its frames, its messages and the rules for where it may go.
import { randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import type { Chromium } from '../chromium/process.ts'
import type { Session } from '../chromium/protocol.ts'
import { BRIDGE_WORLD, createPageLink } from '../chromium/page-link.ts'
import type { LayerMessage, PageMessage } from '../page/bridge-world.ts'
import { bridgeScript, pageScript } from '../page/scripts.ts'
import { createPermissions } from '../chromium/permissions.ts'
import { answerRequests } from '../chromium/requests.ts'
import type { Parcels } from '../chromium/parcels.ts'
import { preventable } from './application.ts'
import { imageFromBytes } from './image.ts'
import type { Messages } from './messages.ts'
import type { BrowserSession } from './session.ts'

/**
 * Presents the browser's page to the shell as an event emitter with the methods of `webContents`.
 * `opened` prepares the page's session once Chromium runs, and `watch` does the same for frames in
 * other processes. Messages travel through a page link in both directions: calls of a channel go
 * to `messages` and are answered, the rest goes to `heard`. `load` settles the permissions,
 * navigates, and then waits for milestones, which lifecycle events resolve by the number of the
 * document. `loadingUrl` connects it with `mayNavigate` and `getURL`.
 */
export type Contents = ReturnType<typeof createContents>
type OpenHandler = Parameters<Electron.WebContents['setWindowOpenHandler']>[0]

export function createContents({
  browser,
  parcels,
  messages,
  browserSession,
  bridge,
  heard,
}: {
  browser: Promise<Chromium>
  parcels: Parcels
  messages: Messages
  browserSession: BrowserSession
  /** The text of the bridge script. */
  bridge: string | undefined
  /** What the page tells the window, not the shell. */
  heard: (message: PageMessage) => void
}) {
  const events = new EventEmitter()
  const greeting = randomBytes(8).toString('hex')
  const link = createPageLink({
    parcels,
    // A message with `invoke` gets an answer under the same number, so that the page can match it
    // to its call. Other messages get none.
    async heard(message, senderFrame, answer) {
      if ('invoke' in message) {
        const event = { sender: contents, senderFrame, type: 'frame' }
        answer({ answered: message.invoke, ...(await messages.invoke(message.channel, event, message.args)) })
      } else heard(message)
    },
  })
  const { frames } = link
  let destroyed = false
  let loadingUrl = ''
  // One promise for a lifecycle event of one document, made by whichever comes first: the event or
  // whoever waits for it.
  const milestones = new Map<string, PromiseWithResolvers<void>>()
  let openHandler: OpenHandler = () => ({ action: 'allow' })

  // Runs after `createContents` has returned, even if the browser is there already. That is why it
  // may use `contents` and `permissions`, which are declared further down.
  const opened = browser.then(async (chromium) => {
    const { session, targetId } = chromium.page
    frames.begin(targetId, chromium.startPage)
    const media = await browserSession.mediaAddresses()
    const options = { ...link.names, greeting, parcels: await parcels.address, platform: process.platform }

    /** The page itself, and each frame that the browser runs in a process of its own. */
    const watch = async (part: Session) => {
      frames.watch(part)
      part.on('Page.windowOpen', ({ url, userGesture }) => {
        // The browser tells of a press only now; Electron did when it happened.
        if (userGesture) events.emit('before-mouse-event', preventable(), { type: 'mouseDown' })
        // The handler is looked up when the event comes, so one that the shell sets later counts
        // too.
        openHandler({ url } as Electron.HandlerDetails)
      })
      part.on(
        'Target.attachedToTarget',
        ({ sessionId }) => void watch(chromium.session(sessionId)).catch(() => {}),
      )
      // A new target is held until `Runtime.runIfWaitingForDebugger`, so this is sent last, after
      // the link and the request patterns. Auto-attach is set in this session as well, so that
      // frames below it also come to `watch`.
      await Promise.all([
        part.send('Page.enable'),
        part.send('Runtime.enable'),
        link.install(part),
        answerRequests({ part, media, browserSession, contents, mayNavigate, frames, permissions }),
        part.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }),
        part.send('Runtime.runIfWaitingForDebugger'),
      ])
    }
    // Listens before lifecycle events are switched on below, so that none slips by.
    session.on('Page.lifecycleEvent', ({ name, loaderId }) => milestone(name, loaderId).resolve())
    await Promise.all([
      watch(session),
      session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageScript(greeting, media) }),
      session.send('Page.addScriptToEvaluateOnNewDocument', {
        source: bridgeScript(options, bridge ?? ''),
        worldName: BRIDGE_WORLD,
      }),
    ])
    return { session, options }
  })
  opened.catch(() => {}) // whoever waits for the page hears of it

  /** Its promise settles when the document of that number has got so far, or had already. */
  function milestone(name: string, loaderId = '') {
    // The document's number keeps pages apart: the `load` of the start page cannot pass for that
    // of the shell's page.
    const key = `${name} ${loaderId}`
    let reached = milestones.get(key)
    if (!reached) milestones.set(key, (reached = Promise.withResolvers()))
    return reached
  }

  // Called for documents of the main frame. The address being loaded passes silently; for another,
  // a listener of `will-navigate` may refuse by `preventDefault`.
  function mayNavigate(url: string) {
    if (url === loadingUrl) return true
    const announced = preventable()
    events.emit('will-navigate', announced, url)
    return !announced.defaultPrevented
  }

  async function evaluate(code: string) {
    const { session } = await opened
    // The code runs as if the person had just pressed something, which some functions of a page
    // require. A promise is awaited, and the value comes back as a copy.
    const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    })
    // An exception in the page rejects here, with its description where there is one and the plain
    // text otherwise.
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value as unknown
  }

  const contents = Object.assign(events, {
    session: browserSession.session.defaultSession,
    mainFrame: frames.main,
    // While a load is on its way, its destination counts as the address.
    getURL: () => loadingUrl || frames.main.url,
    isDestroyed: () => destroyed,
    send: (channel: string, ...args: unknown[]) => link.send({ channel, args }),
    executeJavaScript: evaluate,
    async capturePage() {
      const { session } = await opened
      const { data } = await session.send('Page.captureScreenshot', { format: 'png' })
      return imageFromBytes(Buffer.from(data, 'base64'))
    },
    /** Carries out an editing command in the field that has the focus. */
    async edit(command: string) {
      const { session } = await opened
      // The key event carries no key, just the editing command. The `keyUp` completes the press.
      await session.send('Input.dispatchKeyEvent', { type: 'keyDown', commands: [command] })
      await session.send('Input.dispatchKeyEvent', { type: 'keyUp' })
    },
    setWindowOpenHandler: (handler: OpenHandler) => void (openHandler = handler),
  } satisfies Partial<Record<keyof Electron.WebContents | 'edit', unknown>>)

  // The shell is asked on behalf of `contents`, so this has to come after it.
  const permissions = createPermissions({ browserSession, page: contents })

  return {
    contents,
    opened,
    tell: (message: LayerMessage) => link.send(message),
    destroy: () => void (destroyed = true),

    async load(url: string, painted: () => void) {
      loadingUrl = new URL(url).href
      const settled = browser.then((chromium) => permissions.settle(chromium, url))
      // Both run side by side, but navigation waits for the two: the scripts must be installed and
      // the permissions settled before the page starts.
      const [{ session }] = await Promise.all([opened, settled])
      const { errorText, loaderId } = await session.send('Page.navigate', { url })
      // The exemption in `mayNavigate` ends here, so going to the same address again is announced.
      loadingUrl = ''
      if (errorText) throw new Error(`${errorText.replace('net::', '')} loading '${url}'`)
      // Not awaited, so `load` doesn't depend on painting. If the paint came before this line, the
      // promise is already resolved and `painted` still runs.
      void milestone('firstPaint', loaderId).promise.then(painted)
      await milestone('load', loaderId).promise
    },

    /** Calls a channel from an embedded frame, as a page that broke out of its sandbox might. */
    async invokeFrom(urlPart: string, channel: string, args: unknown[]) {
      const { options } = await opened
      // The main frame is left out, even when its own address contains the text.
      const frame = frames.find((one) => one !== frames.main && one.url.includes(urlPart))
      if (!frame?.session) throw new Error(`No frame shows ${urlPart}`)
      const { session } = frame
      const { executionContextId: contextId } = await session.send('Page.createIsolatedWorld', {
        frameId: frame.id,
        worldName: BRIDGE_WORLD,
      })
      // The code runs in the isolated world just made, with a bridge of its own that gets no
      // bridge text. The arguments are spread from one JSON list: `.invoke(...["save",1])`.
      const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
        expression: `(${bridgeScript(options)}).invoke(...${JSON.stringify([channel, ...args])})`,
        contextId,
        awaitPromise: true,
        returnByValue: true,
      })
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      return result.value as unknown
    },
  }
}
