import { createContext, useContext, useLayoutEffect, useMemo, type ReactNode } from 'react'
import { createStore, useStore } from 'zustand'
import type { CloudChatView } from './chat/cloudChat.ts'
import type { CloudClient } from './client/client.ts'
import { type CloudInbox, type CloudInboxState, nothingThere } from './inbox/inbox.ts'

/** Bots and channels: how they are asked, and which there are. */
export type Cloud = { client: CloudClient; inbox: CloudInbox }
export type CloudState = CloudInboxState & { refresh(): Promise<void> }

const CloudContext = createContext<Cloud | null>(null)
/** The chats that somebody has opened, by their ids: what they wrote there is on its way, or waits for them. */
const openedBy = (userId: string | null) => ({ userId, chats: new Map<string, CloudChatView>() })
const OpenedChats = createContext(openedBy(null))
const nobody = createStore<CloudInboxState>(() => nothingThere)
const refreshNothing = async () => {}

type Props = { cloud?: Cloud | null | undefined; userId: string | null; children: ReactNode }

/** Follows whoever is signed in. Without a service there are no bots and channels. */
export function CloudProvider({ cloud = null, userId, children }: Props) {
  // Nobody sees the list of whoever was signed in before, not for one frame.
  useLayoutEffect(() => {
    cloud?.inbox.selectUser(userId)
    return () => cloud?.inbox.selectUser(null)
  }, [cloud, userId])
  const opened = useMemo(() => openedBy(userId), [userId])
  return (
    <CloudContext value={cloud}>
      <OpenedChats value={opened}>{children}</OpenedChats>
    </CloudContext>
  )
}

export const useOpenedChats = () => useContext(OpenedChats).chats

export function useCloud(): CloudState {
  const inbox = useContext(CloudContext)?.inbox
  const state = useStore(inbox?.store ?? nobody)
  return useMemo(() => ({ ...state, refresh: inbox?.refresh ?? refreshNothing }), [state, inbox])
}

/** For screens that show bots and channels: there are none without a service. */
export function useCloudClient(): CloudClient {
  const cloud = useContext(CloudContext)
  if (!cloud) throw new Error('useCloudClient must be used where there is a service')
  return cloud.client
}
