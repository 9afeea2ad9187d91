// Whether the other person of a direct chat is there, when they last were, and what they are doing.
import type { SupabaseClient } from '@supabase/supabase-js'
import { createStore, type StoreApi } from 'zustand/vanilla'

import { loadConversationPresence } from '../backend/presence.ts'
import { createActivityPublisher, createPeerActivity, type ActivityKind } from './activity.ts'
import { createActivityChannels } from './channels.ts'

const TICK_MS = 500
const POLL_MS = 15_000

export type PeerPresence = {
  activity: ActivityKind
  /** By the service's clock: the one of this computer may be wrong. */
  onlineUntil?: number
  lastSeenAt?: string
  /** What to add to this computer's time to get the service's. */
  clockOffset: number
}

export const unknownPresence: PeerPresence = { activity: 'idle', clockOffset: 0 }

export type Presence = ReturnType<typeof createPresence>

export function createPresence({
  client,
  observeRecovery,
  now,
}: {
  client: SupabaseClient
  observeRecovery: (listener: () => void) => () => void
  now: () => number
}) {
  const channels = createActivityChannels({ client })

  /** Tells whoever listens each time the other person begins or ends something. */
  function observeChatActivity(
    conversationId: string,
    personId: string,
    changed: (kind: ActivityKind) => void,
  ) {
    const peer = createPeerActivity()
    let reported: ActivityKind = 'idle'
    function report() {
      const kind = peer.current(now())
      if (kind === reported) return
      reported = kind
      changed(kind)
    }
    const channel = channels.join(conversationId, personId, {
      event(payload) {
        peer.receive(payload, now())
        report()
      },
      connected(connected) {
        if (!connected) peer.clear()
        report()
      },
    })
    const timer = setInterval(report, TICK_MS)
    return () => {
      clearInterval(timer)
      channel.dispose()
    }
  }

  return {
    observeChatActivity,

    /** For as long as a direct chat is in front of somebody. */
    publishChatActivity(conversationId: string, userId: string) {
      const publisher = createActivityPublisher({ send: (event) => channel.send(event), now })
      const channel = channels.join(conversationId, userId, {
        event: () => {},
        connected: publisher.connected,
      })
      const timer = setInterval(publisher.tick, TICK_MS)
      return {
        publisher,
        dispose() {
          publisher.stop()
          clearInterval(timer)
          channel.dispose()
        },
      }
    },

    /** Keeps a store up to date until it is stopped. */
    watchPeer(conversationId: string, personId: string): { store: StoreApi<PeerPresence>; stop: () => void } {
      const store = createStore<PeerPresence>(() => unknownPresence)
      let stopped = false
      let loading = false

      async function load() {
        if (loading) return
        loading = true
        try {
          const { serverNow, members } = await loadConversationPresence(client, conversationId)
          const member = members.find(({ userId }) => userId === personId)
          if (stopped) return
          store.setState({
            clockOffset: serverNow - now(),
            lastSeenAt: member?.lastSeenAt ?? undefined,
            onlineUntil: member?.onlineUntil ? Date.parse(member.onlineUntil) : undefined,
          })
        } catch {
          // what was known last stays
        } finally {
          loading = false
        }
      }

      const timer = setInterval(load, POLL_MS)
      const stopRecovery = observeRecovery(() => void load())
      const stopActivity = observeChatActivity(conversationId, personId, (activity) =>
        store.setState({ activity }),
      )
      void load()
      return {
        store,
        stop() {
          stopped = true
          clearInterval(timer)
          stopRecovery()
          stopActivity()
        },
      }
    },
  }
}
