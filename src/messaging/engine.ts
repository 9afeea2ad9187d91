// Messaging without a page: everything that a screen can show and ask for, for whoever is signed in.
import { createStore, type StoreApi } from 'zustand/vanilla'

import { createMatter } from '../lib/work/matter.ts'
import type { Environment } from './environment.ts'
import { createFoundation, type Foundation } from './foundation.ts'
import { createPresence, type Presence } from './presence/presence.ts'
import { createLinkPreviews, type LinkPreviews } from './previews/index.ts'
import { signedOutActions, signedOutState } from './signedOut.ts'
import type { MessengerActions, MessengerState } from './types.ts'

export type Messenger = MessengerActions & {
  readonly store: StoreApi<MessengerState>
  /** Keys, this device, files: shared with accounts and settings. */
  readonly foundation: Foundation
  /** Null without a service. */
  readonly presence: Presence | null
  readonly previews: LinkPreviews | null
  /** Ends everything that belongs to the person before, and begins with the next. */
  selectUser(userId: string | null): void
  /** Told when the feed is up again or the person came back: what was shown may be old. */
  observeMessengerRecovery(listener: () => void): () => void
  close(): void
}

/** What answers the screens right now; its code is loaded only for somebody who is signed in. */
type Answering = { actions?: MessengerActions; loaded: Promise<MessengerActions>; close(): void }

const nobody: Answering = {
  actions: signedOutActions,
  loaded: Promise.resolve(signedOutActions),
  close: () => {},
}

export function createMessenger(
  environment: Environment,
  foundation: Foundation = createFoundation(environment),
): Messenger {
  const { fetch, now } = environment
  const { service, caches } = foundation
  const store = createStore<MessengerState>(() => ({ ...signedOutState, loading: !service }))
  const recoveries = new Set<() => void>()
  const recovered = () => recoveries.forEach((listener) => listener())
  let selected: string | null = null
  let answering = service
    ? nobody
    : answerWith(async () => (await import('./demo/index.ts')).openDemo({ store, now }))

  function answerWith(load: () => Promise<{ actions: MessengerActions; close(): void } | null>): Answering {
    const loading = load()
    const made: Answering = {
      loaded: loading.then((session) => (made.actions = session?.actions ?? signedOutActions)),
      close: () => void loading.then((session) => session?.close()),
    }
    return made
  }

  function selectUser(userId: string | null) {
    if (userId === selected) return
    selected = userId
    if (!service) return store.setState({ actorId: userId })
    answering.close()
    answering = nobody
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
      const { createSession } = await import('./session.ts')
      if (isOver) return null
      return createSession({ environment, foundation, service, store, userId, matter, recovered })
    })
    return {
      get actions() {
        return session.actions
      },
      loaded: session.loaded,
      close() {
        isOver = true
        session.close()
      },
    }
  }

  function observeMessengerRecovery(listener: () => void) {
    recoveries.add(listener)
    return () => void recoveries.delete(listener)
  }

  const client = service?.client
  const presence = client ? createPresence({ client, observeRecovery: observeMessengerRecovery, now }) : null
  const previews = client ? createLinkPreviews({ client, caches, fetch, now: foundation.clock.now }) : null

  /** Screens keep these for good; whose they are is settled at each call. */
  const verb = (name: keyof MessengerActions) => {
    return (...values: unknown[]): unknown => {
      const call = (actions: MessengerActions) => Reflect.apply(actions[name], undefined, values)
      if (name === 'getConversation') return call(answering.actions ?? signedOutActions)
      return answering.actions ? call(answering.actions) : answering.loaded.then(call)
    }
  }
  const verbs = Object.keys(signedOutActions) as (keyof MessengerActions)[]

  return {
    ...(Object.fromEntries(verbs.map((name) => [name, verb(name)])) as MessengerActions),
    store,
    foundation,
    presence,
    previews,
    selectUser,
    observeMessengerRecovery,
    close() {
      selectUser(null)
      previews?.stop()
      foundation.keys.stop()
      foundation.sealer.stop()
    },
  }
}
