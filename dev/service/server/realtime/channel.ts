import type { WebSocket } from 'ws'
import type { Caller } from '../callers.ts'
import type { Binding } from './bindings.ts'
import { writeFrame } from './frames.ts'

/** One page listening to one topic. */
export type Channel = {
  socket: WebSocket
  topic: string
  /** Names this joining: the page ignores what belongs to an earlier one. */
  joinRef: string | null
  caller: Caller
  /** Signed out from elsewhere: hears only of that. */
  ended: boolean
  bindings: Binding[]
  /** For a private topic, whether this page may also speak there. */
  speaks?: boolean
}

export type Channels = ReturnType<typeof createChannels>

/** All joined channels, found by what a change or a broadcast names. */
export function createChannels() {
  const byUser = new Map<string, Set<Channel>>()
  const byTopic = new Map<string, Set<Channel>>()

  const add = (map: Map<string, Set<Channel>>, key: string, channel: Channel) => {
    const set = map.get(key)
    if (set) set.add(channel)
    else map.set(key, new Set([channel]))
  }
  const remove = (map: Map<string, Set<Channel>>, key: string, channel: Channel) => {
    const set = map.get(key)
    if (set?.delete(channel) && !set.size) map.delete(key)
  }

  function forget(channel: Channel) {
    if (channel.caller.user) remove(byUser, channel.caller.user, channel)
    remove(byTopic, channel.topic, channel)
  }

  return {
    add(channel: Channel) {
      if (channel.caller.user) add(byUser, channel.caller.user, channel)
      add(byTopic, channel.topic, channel)
    },
    remove: forget,
    /** The page joins anew, with the token it has by then, and reads what it missed. */
    drop(channel: Channel) {
      const { socket, topic, joinRef } = channel
      forget(channel)
      tell(socket, writeFrame({ joinRef, ref: joinRef, topic, event: 'phx_error', payload: {} }))
    },
    has: (channel: Channel) => byTopic.get(channel.topic)?.has(channel) ?? false,
    ofUser: (user: string): Iterable<Channel> => byUser.get(user) ?? [],
    onTopic: (topic: string): Iterable<Channel> => byTopic.get(topic) ?? [],
    *all() {
      for (const channels of byTopic.values()) yield* channels
    },
  }
}

const WAITING_BYTES = 8 << 20

/** A page that stopped reading is let go: it comes back and reads everything anew. */
export function tell(socket: WebSocket, frame: string) {
  if (socket.bufferedAmount > WAITING_BYTES) socket.terminate()
  else socket.send(frame)
}
