import { createContext, useContext, useEffect, type ReactNode } from 'react'
import { createStore } from 'zustand/vanilla'

import type { Messenger } from './engine.ts'
import type { MessengerActions } from './session.ts'
import { signedOutState } from './signedOut.ts'
import { createVerbs } from './verbs.ts'

/** What screens need of the engine. */
export type MountedMessenger = Omit<Messenger, 'foundation' | 'close'> & {
  /** Files of this computer and their ways; null where there is no engine, as in a sample of a widget. */
  readonly foundation: Messenger['foundation'] | null
}

const MessengerContext = createContext<MountedMessenger | null>(null)

const nobody: MountedMessenger = Object.assign(
  createVerbs<MessengerActions>(() => null),
  {
    store: createStore(() => signedOutState),
    selectUser: () => {},
    observeMessengerRecovery: () => () => {},
    foundation: null,
    presence: null,
    previews: null,
    getConversation: () => undefined,
  },
)

/** Mounts the engine and tells it who is signed in. */
export function MessengerProvider({
  messenger = nobody,
  userId,
  children,
}: {
  messenger?: MountedMessenger | undefined
  userId: string | null
  children: ReactNode
}) {
  useEffect(() => messenger.selectUser(userId), [messenger, userId])
  return <MessengerContext value={messenger}>{children}</MessengerContext>
}

/** The verbs of messaging. The same object for the provider's whole life: reading it never redraws anything. */
export function useMessenger(): MountedMessenger {
  const messenger = useContext(MessengerContext)
  if (!messenger) throw new Error('useMessenger must be used inside MessengerProvider')
  return messenger
}
