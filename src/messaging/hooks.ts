// Slices of messaging's state. A component that reads one is redrawn when just that changes: a row for its own
// message, never the chat for a typing mark.
import { useCallback, useSyncExternalStore } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'

import { useMessenger } from './MessengerProvider.tsx'
import type { TransferProgress } from './transfer/index.ts'
import type { Conversation, Message, MessengerState } from './types.ts'

/** Select what the component shows and nothing more. */
export function useMessengerState<T>(select: (state: MessengerState) => T): T {
  return useStore(useMessenger().store, select)
}

export function useConversation(conversationId: string): Conversation | undefined {
  return useMessengerState(({ conversations }) => byId(conversations).get(conversationId))
}

/** For rows: their chat changes with every message, its members hardly ever do. */
export function useMembers(conversationId: string): Conversation['members'] | undefined {
  return useMessengerState(({ conversations }) => byId(conversations).get(conversationId)?.members)
}

const NOTHING: readonly Message[] = []

/** The order of a chat's window, oldest first: changes only when messages come and go. */
export function useMessageIds(conversationId: string): readonly string[] {
  return useMessengerState(
    useShallow(({ messages }) => (messages[conversationId] ?? NOTHING).map(({ id }) => id)),
  )
}

export function useMessage(conversationId: string, messageId: string): Message | undefined {
  return useMessengerState(({ messages }) => byId(messages[conversationId] ?? NOTHING).get(messageId))
}

/** How far a message's file has come; undefined while none is moving. */
export function useTransferProgress(messageId: string): TransferProgress | undefined {
  const progresses = useMessenger().foundation?.progresses
  const subscribe = useCallback(
    (changed: () => void) => progresses?.observeFileTransfer(messageId, changed) ?? (() => {}),
    [progresses, messageId],
  )
  return useSyncExternalStore(subscribe, () => progresses?.fileTransferProgress(messageId))
}

/** One index for each list: hundreds of rows look themselves up at every change. */
const indexes = new WeakMap<object, ReadonlyMap<string, unknown>>()

function byId<T extends { id: string }>(list: readonly T[]): ReadonlyMap<string, T> {
  let index = indexes.get(list) as ReadonlyMap<string, T> | undefined
  if (!index) {
    index = new Map(list.map((record) => [record.id, record]))
    indexes.set(list, index)
  }
  return index
}
