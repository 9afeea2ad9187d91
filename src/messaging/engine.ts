// Messaging without a page: everything that a screen can show and ask for, for whoever is signed in.
import { createStore, type StoreApi } from 'zustand/vanilla'

import { createDemoActions } from './demo/actions.ts'
import { createDemoChats } from './demo/people.ts'
import type { Environment } from './environment.ts'
import { createFoundation, type Foundation } from './foundation.ts'
import { createPresence, type Presence } from './presence/presence.ts'
import { createLinkPreviews, type LinkPreviews } from './previews/index.ts'
import { createSession, type Session } from './session.ts'
import { signedOutActions, signedOutState } from './signedOut.ts'
import { createMatter } from './store/matter.ts'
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

export function createMessenger(
  environment: Environment,
  foundation: Foundation = createFoundation(environment),
): Messenger {
  const { service } = foundation
  const store = createStore<MessengerState>(() => ({
    ...signedOutState,
    ...(service ? {} : createDemoChats(environment.now())),
  }))
  const demo = service ? null : createDemoActions({ store, now: environment.now })
  const recoveries = new Set<() => void>()
  let session: Session | null = null
  let selected: string | null = null

  function selectUser(userId: string | null) {
    if (userId === selected) return
    selected = userId
    if (!service) return store.setState({ actorId: userId })
    session?.close()
    session = null
    store.setState({ ...signedOutState, actorId: userId, loading: userId !== null })
    if (!userId) return void foundation.caches.selectLocalCacheActor(null)
    let isOver = false
    const matter = createMatter(() => !isOver)
    const recovered = () => recoveries.forEach((listener) => listener())
    const { actions, close } = createSession({
      environment,
      foundation,
      service,
      store,
      userId,
      matter,
      recovered,
    })
    session = {
      actions,
      close() {
        isOver = true
        close()
      },
    }
  }

  function observeMessengerRecovery(listener: () => void) {
    recoveries.add(listener)
    return () => void recoveries.delete(listener)
  }

  const { fetch, now } = environment
  const client = service?.client
  const presence = client ? createPresence({ client, observeRecovery: observeMessengerRecovery, now }) : null
  const previews = client ? createLinkPreviews({ client, caches: foundation.caches, fetch, now }) : null

  /** Screens keep these for good; whose they are is settled at each call. */
  const verb = (name: keyof MessengerActions) => {
    return (...values: unknown[]) => {
      const actions = demo ?? session?.actions ?? signedOutActions
      return Reflect.apply(actions[name], undefined, values)
    }
  }
  const verbs = Object.keys(signedOutActions) as (keyof MessengerActions)[]

  return {
    ...(Object.fromEntries(verbs.map((name) => [name, verb(name)])) as MessengerActions),
    store,
    foundation,
    selectUser,
    presence,
    previews,
    observeMessengerRecovery,
    close() {
      selectUser(null)
      previews?.stop()
      foundation.keys.stop()
      foundation.sealer.stop()
    },
  }
}
