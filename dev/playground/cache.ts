import type { MountedMessenger, MessengerState } from '../../src/messaging/index.ts'
import { dressed } from '../../src/messaging/testing/dressed.ts'

const PAGE = 120

/** Answers as the shell does: from another thread, after a moment, with copies. */
function ask<T>(answer: T): Promise<T> {
  const { port1, port2 } = new MessageChannel()
  return new Promise((resolve) => {
    port1.addEventListener('message', ({ data }) => resolve(data))
    port1.start()
    setTimeout(() => port2.postMessage(answer), 3)
  })
}

/** Each chat that is opened has to be fetched; `cacheAnswers` in the page tells how long that took each time. */
export function withCache(messenger: MountedMessenger, all: MessengerState): MountedMessenger {
  const { store } = messenger
  const cacheAnswers: number[] = []
  Object.assign(globalThis, { cacheAnswers })
  const remember = (id: string, page: MessengerState['messages'][string]) =>
    store.setState({
      messages: { [id]: page },
      history: { [id]: { ready: true, hasEarlier: false, hasLater: false } },
    })
  store.setState({ messages: {}, history: {} })
  return dressed(messenger, {
    async ensureConversationMessages(id: string) {
      const start = performance.now()
      const page = await ask(all.messages[id].slice(-PAGE))
      cacheAnswers.push(performance.now() - start)
      remember(id, page)
    },
  })
}
