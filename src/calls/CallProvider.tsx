import { createContext, useContext, useEffect, useMemo, type ReactNode } from 'react'
import { createStore, useStore, type StoreApi } from 'zustand'

import type { CallHistories } from './history/index.ts'
import { noCall, type CallActions, type CallState, type CallStatusState } from './types.ts'

/** The engine of calls: one call at a time, whatever screen is open. */
export type Calls = CallActions & {
  store: StoreApi<CallStatusState>
  /** Ends everything that belongs to the person before, and begins with the next. */
  selectUser(userId: string | null): void
}

const nothing = () => {}
const refuse = async () => {
  throw new Error('Звонки требуют подключения к Supabase')
}

// For pages that show widgets and no people.
const nobody: Calls = {
  store: createStore(() => noCall),
  selectUser: nothing,
  nativeCallsAvailable: false,
  startCall: refuse,
  acceptCall: async () => {},
  declineCall: async () => {},
  hangUp: async () => {},
  minimizeCall: nothing,
  restoreCall: nothing,
  restoreCallAudio: nothing,
  toggleMuted: nothing,
  toggleSpeaker: nothing,
  toggleCamera: nothing,
  switchCamera: nothing,
}

/** Loaded when the first screen asks for it. */
export type LoadCallHistories = () => Promise<CallHistories>

const CallContext = createContext<Calls | null>(null)
const HistoryContext = createContext<LoadCallHistories | null>(null)

type Props = {
  calls?: Calls | undefined
  /** Null without a service: then there are no calls to remember. */
  histories?: LoadCallHistories | null | undefined
  userId: string | null
  children: ReactNode
}

/** Mounts the engine and tells it who is signed in. */
export function CallProvider({ calls = nobody, histories = null, userId, children }: Props) {
  useEffect(() => calls.selectUser(userId), [calls, userId])
  return (
    <CallContext value={calls}>
      <HistoryContext value={histories}>{children}</HistoryContext>
    </CallContext>
  )
}

export const useCallHistories = () => useContext(HistoryContext)

/** The verbs alone, and the store for those who read one slice. */
export function useCalls(): Calls {
  const calls = useContext(CallContext)
  if (!calls) throw new Error('useCall must be used inside CallProvider')
  return calls
}

/** For those who only ask whether there is a call: the rest changes with every second of it. */
export const useCallPhase = () => useStore(useCalls().store, ({ phase }) => phase)

export function useCall(): CallState {
  const calls = useCalls()
  const state = useStore(calls.store)
  return useMemo(() => ({ ...calls, ...state }), [calls, state])
}
