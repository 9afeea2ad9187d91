import { createStore } from 'zustand/vanilla'
import type { CloudInboxChat } from '../../../supabase/functions/_cloud/contract.ts'
import type { AppState } from '../../service/surroundings.ts'
import type { CloudClient } from '../client/client.ts'

const PASS_MS = 15_000

export type CloudInboxState = { enabled: boolean; chats: readonly CloudInboxChat[] }
/** "Visible", not "in front": somebody may read beside another window, and in the tray nobody does. */
export type VisibleState = Pick<AppState, 'observe'> & { isVisible(): boolean }
export type CloudInbox = ReturnType<typeof createInbox>

export const nothingThere: CloudInboxState = { enabled: false, chats: [] }

/** Whether there are bots and channels for the person who is signed in, and which. */
export function createInbox({ call, appState }: Pick<CloudClient, 'call'> & { appState: VisibleState }) {
  const store = createStore<CloudInboxState>(() => nothingThere)
  let user: string | null = null
  let generation = 0
  let stop = () => {}

  async function refresh() {
    const own = generation
    if (!user) return
    try {
      const { enabled } = await call('capabilities', {})
      const entries = enabled && own === generation ? await call('inbox', {}) : []
      if (own !== generation) return
      const chats = entries.filter(({ kind }) => kind !== 'service')
      store.setState(enabled ? { enabled, chats: keepSame(store.getState().chats, chats) } : nothingThere)
    } catch {
      // what was there before stays until a pass succeeds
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
      store.setState(nothingThere)
      if (!id) return
      void refresh()
      const passing = () => appState.isVisible() && void refresh()
      const timer = setInterval(passing, PASS_MS)
      let visible = appState.isVisible()
      const forget = appState.observe(() => {
        const before = visible
        visible = appState.isVisible()
        if (visible && !before) void refresh()
      })
      stop = () => {
        clearInterval(timer)
        forget()
      }
    },
  }
}

/** Entries that didn't change keep their objects, or every pass would redraw the list of chats. */
function keepSame(before: readonly CloudInboxChat[], now: readonly CloudInboxChat[]) {
  const known = new Map(before.map((chat) => [chat.id, chat]))
  const chats = now.map((chat) => {
    const old = known.get(chat.id)
    return old && JSON.stringify(old) === JSON.stringify(chat) ? old : chat
  })
  return chats.length === before.length && chats.every((chat, at) => chat === before[at]) ? before : chats
}
