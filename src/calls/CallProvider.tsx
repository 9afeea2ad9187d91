import { createContext, useContext, type ReactNode } from 'react'

export type CallPhase = 'idle' | 'outgoing' | 'incoming' | 'connecting' | 'active' | 'ended'
export type CallState = { phase: CallPhase }

const noCall: CallState = { phase: 'idle' }
const CallContext = createContext<CallState | null>(null)

/** Calls can't be made yet: there is never one. */
export function CallProvider({ state = noCall, children }: { state?: CallState; children: ReactNode }) {
  return <CallContext value={state}>{children}</CallContext>
}

export function useCall(): CallState {
  const call = useContext(CallContext)
  if (!call) throw new Error('useCall must be used inside CallProvider')
  return call
}
