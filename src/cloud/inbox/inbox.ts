import { createStore } from 'zustand/vanilla'
import type { CloudInboxChat } from '../../../supabase/functions/_cloud/contract.ts'
import type { CloudClient } from '../client/client.ts'
import { keepSame } from '../client/keepSame.ts'
import { type VisibleState, whileVisible } from '../client/whileVisible.ts'

const PASS_MS = 15_000

export type CloudInboxState = {
  enabled: boolean
  chats: readonly CloudInboxChat[]
  /** Nobody knows yet whether there are any. */
  waiting: boolean
}
export type CloudInbox = ReturnType<typeof createInbox>

export const nothingThere: CloudInboxState = { enabled: false, chats: [], waiting: false }

/** Whether there are bots and channels for the person who is signed in, and which. */
export function createInbox({ call, appState }: Pick<CloudClient, 'call'> & { appState: VisibleState }) {
  const store = createStore<CloudInboxState>(() => nothingThere)
  let user: string | null = null
  let generation = 0
  let stop = () => {}

  /** Whoever shows it isn't told what they know. */
  function learn(news: Partial<CloudInboxState>) {
    const before = store.getState()
    const now = { ...before, ...news, waiting: false }
    if (Object.entries(now).some(([name, value]) => value !== before[name as keyof CloudInboxState]))
      store.setState(now)
  }

  async function refresh() {
    const own = generation
    if (!user) return
    try {
      const { enabled } = await call('capabilities', {})
      const entries = enabled && own === generation ? await call('inbox', {}) : []
      if (own !== generation) return
      const chats = entries.filter(({ kind }) => kind !== 'service')
      learn({ enabled, chats: keepSame(store.getState().chats, chats) })
    } catch {
      if (own === generation) learn({}) // what was there before stays until a pass succeeds
    }
  }

  return {
    store,
    refresh,
    selectUser(id: string | null) {
      if (id === user) return
      stop()
      generation += 1
      user = id
      store.setState({ ...nothingThere, waiting: !!id })
      if (!id) return
      stop = whileVisible(appState, PASS_MS, () => void refresh())
    },
  }
}
