/*
 * Runs the conversation with one page: its messages queue up, are read as frames and lead to
 * joining, leaving, renewing a token or broadcasting. `joined` holds this connection's channels by
 * topic, while `channels` is shared by all connections and decides who gets changes. Since the
 * shared side can drop a channel by itself, and the database is asked in between, the code looks
 * again after waiting before it changes anything.
 */
import { setImmediate as pause } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import type { Caller, Callers } from '../callers.ts'
import { bind, type Wish } from './bindings.ts'
import { type Channel, type Channels, tell } from './channel.ts'
import { type Frame, readFrame, writeFrame } from './frames.ts'
import type { Rights } from './rights.ts'

const BROADCAST_BYTES = 1024
const WAITING_BYTES = 1 << 20
// Far beyond what all pages of one person need: nobody fills this machine's memory, or keeps it busy with each change.
const TOPICS = 2_000
const WISHES = 1_000

type JoinPayload = { config?: { postgres_changes?: Wish[]; private?: boolean }; access_token?: string }

/** Answers what one open page says over its connection. */
export function servePage({
  socket,
  channels,
  callers,
  rights,
}: {
  socket: WebSocket
  channels: Channels
  callers: Callers
  rights: Rights
}) {
  // A channel dropped elsewhere stays in here until the page leaves or joins the topic again, so
  // being here doesn't prove that it still listens.
  const joined = new Map<string, Channel>()
  const refuse = (frame: Frame, reason: string) => reply(frame, 'error', { reason })
  let turn = Promise.resolve()
  let waiting = 0

  socket.on('message', (data: Buffer, binary) => {
    // Bytes received but not yet taken up. A page that sends faster than it can be answered is cut
    // off above 1 MiB, and the next line ignores what still arrives.
    waiting += data.length
    if (waiting > WAITING_BYTES) socket.terminate()
    if (socket.readyState !== socket.OPEN) return
    // one after another: a page may leave a topic before its joining is through
    turn = turn.then(() => hear(data, binary))
  })
  socket.on('close', () => joined.forEach(channels.remove))
  socket.on('error', () => socket.terminate())

  async function hear(data: Buffer, binary: boolean) {
    // whoever says much at once lets others speak in between
    if (waiting > data.length) await pause()
    waiting -= data.length
    const frame = socket.readyState === socket.OPEN && readFrame(data, binary)
    // A failure becomes a reply. If it escaped, `turn` would stay rejected and no later message
    // would be heard.
    if (frame) await receive(frame).catch(() => refuse(frame, 'This could not be answered.'))
  }

  async function receive(frame: Frame) {
    const channel = joined.get(frame.topic)
    switch (frame.event) {
      case 'heartbeat':
        return reply(frame, 'ok', {})
      case 'phx_join':
        return join(frame)
      case 'phx_leave':
        leave(frame.topic)
        return reply(frame, 'ok', {})
      case 'access_token':
        return channel && channels.has(channel) ? renew(channel, frame.payload as JoinPayload) : undefined
      case 'broadcast':
        return channel && broadcast(channel, frame)
    }
  }

  async function join(frame: Frame) {
    const { config, access_token } = frame.payload as JoinPayload
    const wishes = config?.postgres_changes ?? []
    const caller = await callers.byToken(access_token ?? '')
    if (!caller) return refuse(frame, 'The session has run out.')
    if (isTooMuch(caller, wishes.length)) return refuse(frame, 'This is more than a page needs.')
    const bindings = wishes.map(bind)
    // One wish that can't be bound refuses the whole joining, because the page expects an id for
    // each.
    if (!bindings.every((binding) => binding !== undefined)) return refuse(frame, 'A filter is not offered.')
    const { topic, joinRef } = frame
    const channel: Channel = {
      socket,
      topic,
      joinRef,
      caller,
      ended: await rights.hasEnded(caller),
      bindings,
    }
    if (config?.private) {
      const { hears, speaks } = await rights.onTopic(caller, topic)
      if (!hears) return refuse(frame, 'This topic is closed to you.')
      channel.speaks = speaks
    }
    // If the connection closed during the waits above, its `close` handler has already run and
    // nothing would take this channel out again. From here to the reply nothing waits, so no
    // change can reach the page before it knows its ids.
    if (socket.readyState !== socket.OPEN) return
    // Only now does an earlier joining of this topic give way; a refused attempt leaves it in
    // place.
    leave(topic)
    joined.set(topic, channel)
    channels.add(channel)
    // the page compares this list with its own, one by one
    reply(frame, 'ok', { postgres_changes: wishes.map((wish, at) => ({ ...wish, id: bindings[at].id })) })
  }

  function isTooMuch({ user }: Caller, wishes: number) {
    // Someone signed in is counted across all their connections, others on this one only. With 990
    // wishes there, 10 more pass and 11 don't. A topic being joined again still counts its old
    // channel.
    const there = [...(user ? channels.ofUser(user) : joined.values())]
    return (
      there.length >= TOPICS || there.reduce((sum, { bindings }) => sum + bindings.length, wishes) > WISHES
    )
  }

  function leave(topic: string) {
    const channel = joined.get(topic)
    if (!channel) return
    joined.delete(topic)
    channels.remove(channel)
  }

  /** A page hands over its new token after each refresh. It may be another person's, or nobody's. */
  async function renew(channel: Channel, { access_token }: JoinPayload) {
    const caller = await callers.byToken(access_token ?? '')
    // The old caller stays, and the regular check drops the channel once that token has run out.
    if (!caller) return
    const ended = await rights.hasEnded(caller)
    // `speaks` is undefined only for a topic joined as not private, which needs no rights of its
    // own.
    const here = channel.speaks === undefined ? undefined : await rights.onTopic(caller, channel.topic)
    if (!channels.has(channel)) return // the connection closed meanwhile
    if (here && !here.hears) return channels.drop(channel)
    // The shared index finds channels by user, so this one is taken out under the old caller and
    // put back under the new. Changed in place, it would stay listed for the previous person.
    channels.remove(channel)
    Object.assign(channel, { caller, ended, speaks: here?.speaks })
    channels.add(channel)
  }

  /** Only on private topics, to everybody but the speaker, kept nowhere. */
  function broadcast(channel: Channel, { topic, payload }: Frame) {
    const { event, payload: said } = payload as { event: string; payload: unknown }
    // What may not be said is passed over without a reply. The length counts characters of the
    // JSON, event name included.
    if (!channel.speaks || channel.ended || JSON.stringify([event, said]).length > BROADCAST_BYTES) return
    for (const other of channels.onTopic(topic)) {
      if (other === channel || other.speaks === undefined || other.ended) continue
      const heard = { type: 'broadcast', event, payload: said }
      tell(
        other.socket,
        writeFrame({ joinRef: other.joinRef, ref: null, topic, event: 'broadcast', payload: heard }),
      )
    }
  }

  function reply({ joinRef, ref, topic }: Frame, status: 'ok' | 'error', response: object) {
    // `ref` comes back as it was sent, which is how the page matches an answer to its question.
    tell(socket, writeFrame({ joinRef, ref, topic, event: 'phx_reply', payload: { status, response } }))
  }
}
