/*
 * Speaks to the realtime endpoint over a bare WebSocket, so it can send frames that the Supabase
 * client would not. `open` numbers the outgoing frames and collects the incoming ones; `say`
 * returns the number, and `status` waits for the reply that carries it. Each test sends a
 * heartbeat near its end, and the reply shows that the connection still works after what came
 * before.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { type Service, startService } from '../index.ts'
import { done, type Person, register } from './person.ts'

let service: Service
let anna: Person
let boris: Person
beforeAll(async () => {
  service = await startService()
  ;[anna, boris] = await Promise.all([register(service, 'anna'), register(service, 'boris')])
})
afterAll(() => service.close())

/**
 * A message is an array of five places, so the code below finds the reference at index 1 and the
 * payload at index 4.
 */
type Frame = [joinRef: string, ref: string, topic: string, event: string, payload: Record<string, unknown>]

/** A page that says whatever it likes. */
async function open() {
  const address = service.url.replace('http', 'ws')
  const socket = new WebSocket(`${address}/realtime/v1/websocket?apikey=${service.publicKey}&vsn=2.0.0`)
  const frames: Frame[] = []
  // Attached before the socket opens, so no early frame is lost.
  socket.on('message', (data: Buffer) => frames.push(JSON.parse(data.toString()) as Frame))
  await new Promise((opened) => socket.on('open', opened))
  let count = 0
  return {
    socket,
    frames,
    say: (topic: string, event: string, payload: object) => {
      // The join reference stays `1` for every topic, while the own reference counts up from `1`,
      // which keeps replies apart.
      socket.send(JSON.stringify(['1', String(++count), `realtime:${topic}`, event, payload]))
      return String(count)
    },
    async status(ref: string) {
      // Polls until a frame with this reference is there and fails the test if none comes in time.
      await expect.poll(() => frames.find((frame) => frame[1] === ref)).toBeTruthy()
      return frames.find((frame) => frame[1] === ref)![4]['status']
    },
  }
}
const tokenOf = async ({ client }: Person) => (await client.auth.getSession()).data.session!.access_token

test('who was removed hears no typing, whatever token the page holds by then', async () => {
  const group = await done(
    anna.client.rpc('create_group', {
      member_ids: [boris.id],
      encrypted_title: 't',
      encrypted_title_nonce: 'n',
      encrypted_title_aad: 'a',
    }),
  )
  // The topic names the group and the one who types, here Anna. Boris joins it to listen.
  const topic = `activity:${group}:${anna.id}`
  const page = await open()
  const join = { config: { private: true }, access_token: await tokenOf(boris) }
  expect(await page.status(page.say(topic, 'phx_join', join))).toBe('ok')
  // The public key is not Boris's token. From here on the page no longer shows who it is, yet his
  // removal must still reach it.
  page.say(topic, 'access_token', { access_token: service.publicKey })
  await done(
    anna.client.rpc('remove_group_member', { target_conversation_id: group, target_user_id: boris.id }),
  )

  const speaker = anna.client.channel(topic, { config: { private: true } })
  // Resolves only once Anna has joined; speaking earlier would prove nothing about who hears it.
  await new Promise((joined) => speaker.subscribe((status) => status === 'SUBSCRIBED' && joined(status)))
  await speaker.send({ type: 'broadcast', event: 'activity', payload: { kind: 'typing' } })
  // Asked after the typing was sent, so that a forwarded frame has had its chance to arrive before
  // the list is compared.
  await page.status(page.say('phoenix', 'heartbeat', {}))
  // The reply to the join, the error when Boris is removed, and the reply to the heartbeat. Typing
  // that got through would be a fourth entry.
  expect(page.frames.map(([, , , event]) => event)).toEqual(['phx_reply', 'phx_error', 'phx_reply'])
  page.socket.close()
  await anna.client.removeAllChannels()
})

test('nobody fills the memory of the service with wishes, and the others go on', async () => {
  const page = await open()
  const access_token = await tokenOf(boris)
  const wishes = (count: number) =>
    Array.from({ length: count }, () => ({ event: '*', schema: 'public', table: 'messages' }))
  const join = (count: number) => ({ access_token, config: { postgres_changes: wishes(count) } })
  // 1,001 wishes in one join are too many, and the refused join counts for nothing: `x` can be
  // joined again right after.
  expect(await page.status(page.say('x', 'phx_join', join(1_001)))).toBe('error')
  // Twice 500 makes 1,000, which is still accepted. One more on a third topic is refused, so the
  // limit holds for the connection and not for each topic.
  for (const topic of ['x', 'y']) {
    expect(await page.status(page.say(topic, 'phx_join', join(500)))).toBe('ok')
  }
  expect(await page.status(page.say('z', 'phx_join', join(1)))).toBe('error')
  // Empty, of the wrong shape or cut off in the middle: none of it may end the connection.
  for (const nonsense of ['', '[]', '{"a":', '[1,2,3,4,5]', '[null,null,"phoenix","phx_join",null]'])
    page.socket.send(nonsense)
  // Sent as a binary frame, unlike the text frames above.
  page.socket.send(Buffer.from([3, 255, 255, 255, 255, 255, 1, 0]))
  expect(await page.status(page.say('phoenix', 'heartbeat', {}))).toBe('ok')
  page.socket.close()
})
