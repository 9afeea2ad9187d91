// Private channels on which people tell each other what they are doing: one for each chat and speaker.
import type { RealtimeChannel, SupabaseClient } from '@supabase/supabase-js'

import type { ActivityEvent } from './activity.ts'

const EVENT = 'activity'

/**
 * `connected` can come many times, with each change of the channel's status.
 */
type Listener = { event: (payload: unknown) => void; connected: (connected: boolean) => void }
type Entry = { listeners: Set<Listener>; channel?: RealtimeChannel }

export function createActivityChannels({ client }: { client: SupabaseClient }) {
  // The entry object itself marks one period of use: a later join under the same name makes a new
  // object, by which late callbacks of the old one are told apart.
  const entries = new Map<string, Entry>()
  /** A name can be joined again only after its channel was left for good. */
  const leaving = new Map<string, Promise<unknown>>()

  async function connect(name: string, entry: Entry) {
    const isCurrent = () => entries.get(name) === entry
    // Leaving changes the status too; by then the entry is out of the map, so nobody hears of it.
    const tell = (connected: boolean) => {
      if (isCurrent()) for (const listener of entry.listeners) listener.connected(connected)
    }
    try {
      await leaving.get(name)
      // While the old channel was being left, the last listener may have gone; a channel opened
      // now would have nobody to close it.
      if (!isCurrent()) return
      entry.channel = client.channel(name, { config: { private: true, broadcast: { self: false } } })
      entry.channel
        .on('broadcast', { event: EVENT }, ({ payload }) => {
          if (isCurrent()) for (const listener of entry.listeners) listener.event(payload)
        })
        .subscribe((status) => tell(status === 'SUBSCRIBED'))
    } catch {
      tell(false)
    }
  }

  function leave(name: string, channel: RealtimeChannel) {
    const removal = client
      .removeChannel(channel)
      .catch(() => {})
      .finally(() => {
        // A later leave may have put its own promise under this name, and that one must stay.
        if (leaving.get(name) === removal) leaving.delete(name)
      })
    leaving.set(name, removal)
  }

  return {
    /** `speakerId`: whose activity is heard here. */
    join(conversationId: string, speakerId: string, listener: Listener) {
      const name = `ulmera-activity:${conversationId}:${speakerId}`
      let entry = entries.get(name)
      if (!entry) {
        entry = { listeners: new Set() }
        entries.set(name, entry)
        void connect(name, entry)
      }
      const joined = entry
      const isJoined = () => joined.channel?.state === 'joined'
      joined.listeners.add(listener)
      // A channel that is already joined reports no new status to a latecomer, so it is told here.
      if (isJoined()) listener.connected(true)
      return {
        send(payload: ActivityEvent) {
          // What cannot be sent now is dropped, not queued: activity is out of date within
          // seconds.
          if (!joined.listeners.has(listener) || !isJoined()) return
          void joined.channel?.send({ type: 'broadcast', event: EVENT, payload }).catch(() => {})
        },
        dispose() {
          joined.listeners.delete(listener)
          // Only the last listener closes the channel. After that the map no longer holds this
          // entry, so a second call does nothing.
          if (joined.listeners.size || entries.get(name) !== joined) return
          entries.delete(name)
          if (joined.channel) leave(name, joined.channel)
        },
      }
    },
  }
}
