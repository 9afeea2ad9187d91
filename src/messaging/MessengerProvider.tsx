import { createContext, useContext, type ReactNode } from 'react'
import { createStore, useStore, type StoreApi } from 'zustand'

import { signedOutState } from './signedOut.ts'
import type { MessengerActions, MessengerState } from './types.ts'

export type Messenger = MessengerActions & { store: StoreApi<MessengerState> }

const MessengerContext = createContext<Messenger | null>(null)

// Until the engine is joined, everybody is signed out of messaging.
const nobody = { store: createStore<MessengerState>(() => signedOutState) } as unknown as Messenger

export function MessengerProvider({
  messenger = nobody,
  children,
}: {
  messenger?: Messenger
  children: ReactNode
}) {
  return <MessengerContext value={messenger}>{children}</MessengerContext>
}

/** The verbs of messaging. The same object for the provider's whole life: reading it never redraws anything. */
export function useMessenger(): Messenger {
  const messenger = useContext(MessengerContext)
  if (!messenger) throw new Error('useMessenger must be used inside MessengerProvider')
  return messenger
}

/** One slice of messaging's state. Select what the component shows and nothing more. */
export function useMessengerState<T>(select: (state: MessengerState) => T): T {
  return useStore(useMessenger().store, select)
}
