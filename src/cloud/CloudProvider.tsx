import { createContext, useContext, type ReactNode } from 'react'

export type CloudInboxChat = { id: string; name: string; unread?: number }
export type CloudState = { enabled: boolean; chats: readonly CloudInboxChat[]; refresh(): Promise<void> }

const noCloud: CloudState = { enabled: false, chats: [], refresh: async () => {} }
const CloudContext = createContext<CloudState>(noCloud)

/** Channels and bots aren't there yet: an inbox that is switched off. */
export function CloudProvider({ state = noCloud, children }: { state?: CloudState; children: ReactNode }) {
  return <CloudContext value={state}>{children}</CloudContext>
}

export function useCloud(): CloudState {
  return useContext(CloudContext)
}
