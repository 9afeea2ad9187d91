import type { IncomingMessage, Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Database } from '../../database/index.ts'
import type { Callers } from '../callers.ts'
import { isOwnOrigin } from '../origins.ts'
import { bind, type Wish } from './bindings.ts'
import { type Channel, createChannels } from './channel.ts'
import { deliverChanges } from './changes.ts'
import { type Frame, readFrame, writeFrame } from './frames.ts'
import { createRights } from './rights.ts'

const PATH = '/realtime/v1/websocket'
const CHECK_MS = 30_000
const SILENCE_MS = 90_000 // a page speaks every 25 s
const TOKEN_GRACE_S = 60 // time for a page to hand over its refreshed token
const BROADCAST_BYTES = 1024

type JoinPayload = { config?: { postgres_changes?: Wish[]; private?: boolean }; access_token?: string }

/** Open pages hear of changes to rows they may see, and of each other on private topics. */
export async function createRealtime({ database, callers }: { database: Database; callers: Callers }) {
  const channels = createChannels()
  const rights = createRights(database)
  const server = new WebSocketServer({ noServer: true, maxPayload: 1 << 20 })
  const lastHeard = new WeakMap<WebSocket, number>()
  let bindings = 0

  server.on('connection', (socket) => {
    const joined = new Map<string, Channel>()
    lastHeard.set(socket, Date.now())
    socket.on('message', (data, binary) => {
      lastHeard.set(socket, Date.now())
      const frame = readFrame(data as Buffer, binary)
      if (frame)
        void receive(socket, joined, frame).catch(() =>
          reply(socket, frame, 'error', { reason: 'unavailable' }),
        )
    })
    socket.on('close', () => joined.forEach((channel) => channels.remove(channel)))
    socket.on('error', () => socket.terminate())
  })

  async function receive(socket: WebSocket, joined: Map<string, Channel>, frame: Frame) {
    const channel = joined.get(frame.topic)
    switch (frame.event) {
      case 'heartbeat':
        return reply(socket, frame, 'ok', {})
      case 'phx_join':
        return join(socket, joined, frame)
      case 'phx_leave':
        if (channel) leave(joined, channel)
        return reply(socket, frame, 'ok', {})
      case 'access_token': {
        const caller = await callers.byToken(String((frame.payload as JoinPayload).access_token))
        if (!channel || !caller) return
        const ended = await rights.hasEnded(caller)
        if (joined.get(frame.topic) !== channel) return // left meanwhile
        channels.remove(channel)
        Object.assign(channel, { caller, ended })
        channels.add(channel)
        return
      }
      case 'broadcast':
        if (channel) broadcast(channel, frame)
    }
  }

  async function join(socket: WebSocket, joined: Map<string, Channel>, frame: Frame) {
    const { config, access_token } = frame.payload as JoinPayload
    const wishes = config?.postgres_changes ?? []
    const bound = wishes.map((wish) => bind(wish, ++bindings))
    const caller = await callers.byToken(access_token ?? '')
    if (!caller) return reply(socket, frame, 'error', { reason: 'The session has run out.' })
    if (bound.includes(undefined))
      return reply(socket, frame, 'error', { reason: 'A filter is not offered.' })
    const channel: Channel = {
      socket,
      topic: frame.topic,
      joinRef: frame.joinRef,
      caller,
      ended: await rights.hasEnded(caller),
      bindings: bound as Channel['bindings'],
    }
    if (config?.private) {
      const { hears, speaks } = await rights.onTopic(caller, frame.topic)
      if (!hears) return reply(socket, frame, 'error', { reason: 'This topic is closed to you.' })
      channel.speaks = speaks
    }
    if (socket.readyState !== socket.OPEN) return
    const before = joined.get(frame.topic)
    if (before) leave(joined, before)
    joined.set(frame.topic, channel)
    channels.add(channel)
    // the page compares this list with its own, one by one
    reply(socket, frame, 'ok', {
      postgres_changes: wishes.map((wish, at) => ({ ...wish, id: bound[at]!.id })),
    })
  }

  function leave(joined: Map<string, Channel>, channel: Channel) {
    joined.delete(channel.topic)
    channels.remove(channel)
  }

  /** Only on private topics, to everybody but the speaker, kept nowhere. */
  function broadcast(channel: Channel, { topic, payload }: Frame) {
    const { event, payload: said } = payload as { event: string; payload: unknown }
    if (!channel.speaks || channel.ended || JSON.stringify(said).length > BROADCAST_BYTES) return
    for (const other of channels.onTopic(topic)) {
      if (other === channel || other.speaks === undefined || other.ended) continue
      const { joinRef } = other
      other.socket.send(
        writeFrame({
          joinRef,
          ref: null,
          topic,
          event: 'broadcast',
          payload: { type: 'broadcast', event, payload: said },
        }),
      )
    }
  }

  /** The page joins anew, with the token it has by then, and reads what it missed. */
  function drop(channel: Channel) {
    const { socket, topic, joinRef } = channel
    channels.remove(channel)
    socket.send(writeFrame({ joinRef, ref: joinRef, topic, event: 'phx_error', payload: {} }))
  }

  async function mayOpen({ url = '', headers: { origin } }: IncomingMessage) {
    const address = URL.parse(url, 'http://localhost')
    if (address?.pathname !== PATH || (origin && !isOwnOrigin(origin))) return false
    return Boolean(await callers.byToken(address.searchParams.get('apikey') ?? ''))
  }

  const feed = await deliverChanges({ database, channels, rights, drop })

  const check = setInterval(() => {
    const now = Date.now()
    for (const socket of server.clients) if (now - lastHeard.get(socket)! > SILENCE_MS) socket.terminate()
    for (const channel of channels.all()) {
      if ((channel.caller.expires ?? Infinity) + TOKEN_GRACE_S < now / 1000) drop(channel)
    }
    void rights.markEnded(channels.all()).catch(() => {})
  }, CHECK_MS)

  return {
    attach(http: Server) {
      http.on('upgrade', (request, socket, head) => {
        const open = () =>
          server.handleUpgrade(request, socket, head, (client) => server.emit('connection', client, request))
        const refuse = () => socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n')
        socket.on('error', () => socket.destroy())
        void mayOpen(request).then((yes) => (yes ? open() : refuse()))
      })
    },
    async close() {
      clearInterval(check)
      for (const socket of server.clients) socket.terminate()
      server.close()
      await feed.close()
    },
  }
}

function reply(socket: WebSocket, { joinRef, ref, topic }: Frame, status: 'ok' | 'error', response: object) {
  socket.send(writeFrame({ joinRef, ref, topic, event: 'phx_reply', payload: { status, response } }))
}
