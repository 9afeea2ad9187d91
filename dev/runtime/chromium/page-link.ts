// Carries messages between the layer and the bridge worlds of the window's frames. Who speaks is what the browser
// says, never what the message says.
import { randomBytes } from 'node:crypto'
import type { LayerMessage, PageMessage } from '../page/bridge-world.ts'
import { pack, unpack } from '../page/values.ts'
import type { Session } from './protocol.ts'
import { createFrames, type Frame, type World } from './frames.ts'
import type { Parcels } from './parcels.ts'

export const BRIDGE_WORLD = 'talvek-bridge'

export function createPageLink({
  parcels,
  heard,
}: {
  parcels: Parcels
  /** `answer` reaches exactly the document that spoke. */
  heard: (message: PageMessage, from: Frame, answer: (message: LayerMessage) => void) => void
}) {
  const tell = `tell${randomBytes(8).toString('hex')}`
  const hear = `hear${randomBytes(8).toString('hex')}`
  let bridge: World | undefined
  let unsent: LayerMessage[] = []
  let previous: Promise<unknown> = Promise.resolve()

  const frames = createFrames({
    tell,
    heard(text, world) {
      // One after another, so that a long file isn't overtaken by what was said after it.
      previous = previous.then(() => receive(text, world)).catch(() => {}) // the page left in the middle of it
    },
    worldOpened(world) {
      if (world.name !== BRIDGE_WORLD || world.frame !== frames.main) return
      bridge = world
      for (const message of unsent.splice(0)) answer(world, message)
    },
  })

  async function receive(text: string, world: World) {
    const message = (await unpack(text, parcels.take)) as PageMessage
    if (world.isOpen) heard(message, world.frame, (reply) => answer(world, reply))
  }

  function answer({ isOpen, session, contextId }: World, message: LayerMessage) {
    if (!isOpen) return
    const text = pack(message, parcels.send)
    const call = { functionDeclaration: `(text) => ${hear}(text)`, executionContextId: contextId }
    session
      .send('Runtime.callFunctionOn', { ...call, arguments: [{ value: text }], silent: true })
      .catch(() => {})
  }

  return {
    frames,
    /** What the bridge script must know to take part. */
    names: { tell, hear },
    install: (session: Session) =>
      session.send('Runtime.addBinding', { name: tell, executionContextName: BRIDGE_WORLD }),
    /** To the main frame; what is said before its page opens waits for it. */
    send(message: LayerMessage) {
      if (bridge?.isOpen) answer(bridge, message)
      else unsent.push(message)
    },
  }
}
