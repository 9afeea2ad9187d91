// `webContents`: the page in a window, its frames, its messages and the rules for where it may go.
import { randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import type { Chromium } from './chromium/process.ts'
import type { Session } from './chromium/protocol.ts'
import { preventable } from './application.ts'
import { createFrames } from './frames.ts'
import { imageFromBytes } from './image.ts'
import type { Loopback } from './loopback.ts'
import type { Messages } from './messages.ts'
import type { LayerMessage, PageMessage } from './page/bridge-world.ts'
import { bridgeScript, pageScript } from './page/scripts.ts'
import { pack, unpack } from './page/values.ts'
import type { BrowserSession } from './session.ts'
import { answerRequests } from './requests.ts'

/**
 * Drives one page over the debugging protocol and presents it to the shell as an event emitter
 * with the methods of `webContents`. Once the page is there, `opened` prepares its session and
 * those of frames in other processes, and installs the page and bridge scripts; methods that need
 * the session wait for it. Messages take another way: a bridge connects by WebSocket, its token
 * tells which frame speaks, and calls go to `messages` while the rest goes to `heard`. The main
 * frame's socket also carries what the shell sends, which queues up until that socket exists.
 * `loadingUrl` is shared by `load`, `getURL` and `mayNavigate`.
 */
export type Contents = ReturnType<typeof createContents>
type Message = LayerMessage & object
type OpenHandler = Parameters<Electron.WebContents['setWindowOpenHandler']>[0]

/**
 * The binding, the bridge script and `invokeFrom` must agree on this name, since the binding is
 * exposed by the name of the world.
 */
const BRIDGE_WORLD = 'talvek-bridge'

export function createContents({
  page,
  loopback,
  messages,
  browserSession,
  bridge,
  heard,
}: {
  page: Promise<{ chromium: Chromium; session: Session; targetId: string }>
  loopback: Loopback
  messages: Messages
  browserSession: BrowserSession
  /** The text of the bridge script. */
  bridge: string | undefined
  /** What the page tells the window, not the shell. */
  heard: (message: PageMessage) => void
}) {
  const events = new EventEmitter()
  // Name of the binding, random for each contents. The frames, the binding and the options of the
  // bridge script all get the same one.
  const announce = `talvek_${randomBytes(8).toString('hex')}`
  const greeting = randomBytes(8).toString('hex')
  const frames = createFrames({ announce })
  let destroyed = false
  let loadingUrl = ''
  let openHandler: OpenHandler = () => ({ action: 'allow' })
  // Set while the main frame has a socket. In the meantime `contents.send` collects in `unsent`.
  let send: ((message: Message) => void) | undefined
  let unsent: Message[] = []

  const opened = page.then(async ({ chromium, session, targetId }) => {
    frames.begin(targetId)
    const address = await loopback.address
    // Keys keep their colon, as in `clip:`, because requests are looked up by the scheme with its
    // colon.
    const media = Object.fromEntries(
      browserSession.mediaSchemes().map((scheme) => [`${scheme}:`, `http://${address}/media/`]),
    )
    const options = { announce, greeting, address: `ws://${address}/messages`, platform: process.platform }

    /** The page itself, and each frame that the browser runs in a process of its own. */
    const watch = async (part: Session) => {
      frames.watch(part)
      part.on('Page.windowOpen', ({ url }) => void openHandler({ url } as Electron.HandlerDetails))
      part.on(
        'Target.attachedToTarget',
        ({ sessionId }) => void watch(chromium.session(sessionId)).catch(() => {}),
      )
      // The protocol writes commands in the order they are sent. A new target stands still until
      // `Runtime.runIfWaitingForDebugger`, so that goes last, behind the binding and the request
      // patterns. Auto-attach is set for this session too, which brings frames nested deeper back
      // to `watch`.
      await Promise.all([
        part.send('Page.enable'),
        part.send('Runtime.enable'),
        part.send('Runtime.addBinding', { name: announce, executionContextName: BRIDGE_WORLD }),
        answerRequests({ part, media, browserSession, contents, mayNavigate, frames }),
        part.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }),
        part.send('Runtime.runIfWaitingForDebugger'),
      ])
    }
    // `load` waits for `opened`, so both scripts are registered before the first navigation to the
    // shell's page.
    await Promise.all([
      watch(session),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageScript(greeting, media) }),
      session.send('Page.addScriptToEvaluateOnNewDocument', {
        source: bridgeScript(options, bridge ?? ''),
        worldName: BRIDGE_WORLD,
      }),
    ])
    loopback.onSocket(connect)
    return { chromium, session, options }
  })
  opened.catch(() => {}) // whoever waits for the page hears of it

  async function connect(token: string, socket: import('ws').WebSocket) {
    // The bridge may talk before its token is resolved. Such data is kept here and replayed in
    // order once the speaker is known.
    const early: (string | Buffer)[] = []
    let receive: (data: string | Buffer) => unknown = (data) => early.push(data)
    socket.on('message', (data: Buffer, isBinary) => receive(isBinary ? data : data.toString()))
    const speaker = await frames.speaker(token)
    const answer = (message: LayerMessage) => socket.send(pack(message))

    receive = async (data) => {
      const message = unpack(data) as PageMessage
      // After a frame has moved on, what its former document still sends is dropped.
      if (!speaker.isCurrent()) return
      if (!('invoke' in message)) return heard(message)
      const event = { sender: contents, senderFrame: speaker.frame, type: 'frame' }
      const result = await messages.invoke(message.channel, event, message.args)
      // The handler may have taken long, and the socket may have closed meanwhile.
      if (socket.readyState === socket.OPEN) answer({ answered: message.invoke, ...result })
    }
    for (const data of early) receive(data)
    // Other frames may call channels and get answers, but what the shell sends goes to the main
    // frame.
    if (speaker.frame !== frames.main) return
    send = answer
    for (const message of unsent) answer(message)
    unsent = []
    // After a reload the new socket may have taken over before the old one closes. The comparison
    // keeps the old one from cutting off its successor.
    socket.on('close', () => send === answer && (send = undefined))
  }

  // The address that `load` is opening passes without an event. For others, listeners of
  // `will-navigate` are asked, and one call of `preventDefault` is enough to refuse.
  function mayNavigate(url: string) {
    if (url === loadingUrl) return true
    const announced = preventable()
    events.emit('will-navigate', announced, url)
    return !announced.defaultPrevented
  }

  async function evaluate(code: string) {
    const { session } = await opened
    // A promise is awaited in the page, and its result comes back as a copy by value. An exception
    // there becomes an error here, with the page's description if there is one.
    const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value as unknown
  }

  // The methods are put on the emitter itself, so listeners that the shell adds to `contents` hear
  // what is emitted on `events`.
  const contents = Object.assign(events, {
    session: browserSession.session.defaultSession,
    mainFrame: frames.main,
    // During a load this is already the destination, afterwards what the main frame shows.
    getURL: () => loadingUrl || frames.main.url,
    isDestroyed: () => destroyed,
    send(channel: string, ...args: unknown[]) {
      if (send) send({ channel, args })
      else unsent.push({ channel, args })
    },
    executeJavaScript: evaluate,
    async capturePage() {
      const { session } = await opened
      const { data } = await session.send('Page.captureScreenshot', { format: 'png' })
      return imageFromBytes(Buffer.from(data, 'base64'))
    },
    setWindowOpenHandler: (handler: OpenHandler) => void (openHandler = handler),
  })

  return {
    contents,
    opened,
    // Unlike `contents.send`, this keeps nothing: without a socket the message is lost.
    tell: (message: LayerMessage) => send?.(message),
    destroy: () => void (destroyed = true),

    async load(url: string) {
      const { chromium, session } = await opened
      // Set before navigating, because `mayNavigate` compares with it while the navigation is
      // still on its way.
      loadingUrl = url
      await allow(chromium, url)
      // Listens before navigating, or a quick page could fire its load event unheard.
      const loaded = new Promise<void>((resolve) => session.on('Page.loadEventFired', () => resolve()))
      const { errorText } = await session.send('Page.navigate', { url })
      // From here on, a navigation to the same address is announced like others.
      loadingUrl = ''
      // For example, `net::ERR_CONNECTION_REFUSED` is reported as `ERR_CONNECTION_REFUSED loading
      // '…'`.
      if (errorText) throw new Error(`${errorText.replace('net::', '')} loading '${url}'`)
      await loaded
    },

    /** Calls a channel from a chosen frame, as a page that broke out of its sandbox might. */
    async invokeFrom(urlPart: string, channel: string, args: unknown[]) {
      const { session, options } = await opened
      const frame = frames.find(({ url }) => url.includes(urlPart))
      if (!frame) throw new Error(`No frame shows ${urlPart}`)
      const { executionContextId: contextId } = await session.send('Page.createIsolatedWorld', {
        frameId: frame.id,
        worldName: BRIDGE_WORLD,
      })
      // The arguments are written into the code as JSON, joined by commas: channel `save` with 1
      // and `a` gives `.invoke("save",1,"a")`.
      const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
        expression: `(${bridgeScript(options)}).invoke(${[channel, ...args].map((arg) => JSON.stringify(arg))})`,
        contextId,
        awaitPromise: true,
        returnByValue: true,
      })
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      return result.value as unknown
    },
  }

  /** The browser asks nobody later, so what the shell allows this page is settled before it opens. */
  async function allow({ browser }: Chromium, url: string) {
    const { origin } = new URL(url)
    // Camera and microphone share one permission of the shell, so it is asked about `media` twice.
    const names = {
      camera: 'media',
      microphone: 'media',
      notifications: 'notifications',
      'clipboard-write': 'clipboard-sanitized-write',
      'clipboard-read': 'clipboard-read',
      geolocation: 'geolocation',
    }
    await Promise.all(
      Object.entries(names).map(async ([name, permission]) => {
        const granted = await browserSession.isPermitted(contents, permission, url, true)
        const setting = granted ? 'granted' : 'denied'
        await browser.send('Browser.setPermission', { origin, permission: { name }, setting })
      }),
    )
  }
}
