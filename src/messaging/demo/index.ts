import type { StoreApi } from 'zustand/vanilla'

import type { MessengerState } from '../types.ts'
import { createDemoActions } from './actions.ts'
import { createDemoChats } from './people.ts'

/** Shows the demo chats, and lets one play with them. */
export function openDemo({ store, now }: { store: StoreApi<MessengerState>; now: () => number }) {
  store.setState({ ...createDemoChats(now()), loading: false })
  return { actions: createDemoActions({ store, now }), close: () => {} }
}
