// Messaging without a page: everything that a screen can show and ask for, for whoever is signed in.
import { createStore, type StoreApi } from 'zustand/vanilla'

import { createMatter, inBackground } from '../lib/work/matter.ts'
import type { Environment } from './environment.ts'
import { createFoundation, type Foundation } from './foundation.ts'
import { createPresence, type Presence } from './presence/presence.ts'
import { createLinkPreviews, type LinkPreviews } from './previews/index.ts'
import type { MessengerActions, Session } from './session.ts'
import { signedOutState } from './signedOut.ts'
import type { Conversation, MessengerState } from './types.ts'
import { createVerbs } from './verbs.ts'

export type Messenger = MessengerActions & {
  readonly store: StoreApi<MessengerState>
  /** Keys, this device, files: shared with accounts and settings. */
  readonly foundation: Foundation
  /** Null without a service. */
  readonly presence: Presence | null
  readonly previews: LinkPreviews | null
  getConversation(conversationId: string): Conversation | undefined
  /** Ends everything that belongs to the person before, and begins with the next. */
  selectUser(userId: string | null): void
  /** Told when the feed is up again or the person came back: what was shown may be old. */
  observeMessengerRecovery(listener: () => void): () => void
  close(): void
}

/** Whoever answers the screens; its code is loaded only for somebody who is signed in. */
type Answering = { actions: MessengerActions | Promise<MessengerActions>; close(): void }

export function createMessenger(
  environment: Environment,
  foundation: Foundation = createFoundation(environment),
): Messenger {
  const { fetch, now } = environment
  const { service, caches } = foundation
  // Until it is known who is signed in, no chat counts as missing.
  const store = createStore<MessengerState>(() => ({ ...signedOutState, loading: true }))
  const recoveries = new Set<() => void>()
  const recovered = () => recoveries.forEach((listener) => listener())
  let selected: string | null = null
  let answering: Answering | null = service
    ? null
    : answerWith(async () => (await import('./demo/index.ts')).openDemo({ store, now }))

  function answerWith(load: () => Promise<Pick<Session, 'actions' | 'close'>>): Answering {
    const loading = load()
    const actions = loading.then((session) => (made.actions = session.actions))
    inBackground(actions) // whoever is gone before it is loaded needs no answer
    const made: Answering = {
      actions,
      close: () => inBackground(loading.then((session) => session.close())),
    }
    return made
  }

  function selectUser(userId: string | null) {
    if (userId === selected) return
    selected = userId
    if (!service) return store.setState({ actorId: userId })
    answering?.close()
    answering = null
    foundation.decrypted.clear()
    previews?.clearLinkPreviews()
    store.setState({ ...signedOutState, actorId: userId, loading: userId !== null })
    if (userId) answering = begin(userId, service)
    else void caches.selectLocalCacheActor(null)
  }

  function begin(userId: string, service: NonNullable<Foundation['service']>): Answering {
    let isOver = false
    const matter = createMatter(() => !isOver)
    const session = answerWith(async () => {
      const { createSession } = await matter.still(import('./session.ts'))
      return createSession({ environment, foundation, service, store, userId, matter, recovered })
    })
    const { close } = session
    return Object.assign(session, {
      close() {
        isOver = true
        close()
      },
    })
  }

  function observeMessengerRecovery(listener: () => void) {
    recoveries.add(listener)
    return () => void recoveries.delete(listener)
  }

  const client = service?.client
  const presence = client ? createPresence({ client, observeRecovery: observeMessengerRecovery, now }) : null
  const previews = client ? createLinkPreviews({ client, caches, fetch, now: foundation.clock.now }) : null

  const verbs = createVerbs(() => answering?.actions ?? null)
  return Object.assign(Object.create(verbs) as MessengerActions, {
    store,
    foundation,
    presence,
    previews,
    selectUser,
    observeMessengerRecovery,
    getConversation: (id: string) => store.getState().conversations.find((row) => row.id === id),
    close() {
      selectUser(null)
      previews?.stop()
      foundation.keys.stop()
      foundation.sealer.stop()
    },
  })
}
