// Open pages, many in one process of their own, so that the service's process can be measured alone.
// Spoken in the wire's own words: hundreds of full clients would be busier than the service.
import { WebSocket } from 'ws'

/**
 * The number of messages is for the whole group and not for each page.
 */
export type Start = { url: string; publicKey: string; group: string; tokens: string[]; messages: number }
export type End = { delivered: number; milliseconds: number }

const HEARTBEAT_MS = 25_000
/**
 * Each inner list becomes one channel, so a page holds three on a single socket.
 */
const lists = [
  [
    'messages',
    'conversations',
    'profiles',
    'conversation_members',
    'conversation_device_keys',
    'message_receipts',
    'message_reactions',
  ],
  ['devices'],
  ['conversation_key_requests'],
]

// Does one job and then exits. All pages connect first, then they write in turn while each marks
// what it hears from others as read. The job is over when the expected marks have come back.
process.once('message', async (start: Start) => {
  const { url, publicKey, group, tokens, messages } = start
  let delivered = 0
  let read = 0
  let allRead = () => {}

  const ask = (token: string, path: string, method: string, body: object) =>
    fetch(`${url}/rest/v1/${path}`, {
      method,
      headers: { apikey: publicKey, Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    }).then(async (response) => {
      if (!response.ok) throw new Error(await response.text())
      // The answer is not needed, but dropping its body lets the connection be used again.
      await response.body?.cancel()
    })

  async function open(token: string) {
    // The middle part of the token carries the user's id as sub, so no request is needed for it.
    const user = JSON.parse(Buffer.from(token.split('.')[1], 'base64url').toString()).sub as string
    const socket = new WebSocket(
      `${url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${publicKey}&vsn=2.0.0`,
    )
    await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject))
    let joined = 0
    const ready = new Promise<void>((resolve) => {
      socket.on('message', (data: Buffer) => {
        const [, , , event, payload] = JSON.parse(data.toString())
        // Heartbeats are answered with phx_reply as well. They push the count past three, where it
        // no longer matters.
        if (event === 'phx_reply' && ++joined === lists.length) resolve()
        if (event !== 'postgres_changes') return
        // Counted for all pages together and for changes of any table, not only for messages.
        delivered++
        const { table, type, record } = payload.data
        if (table === 'messages' && type === 'INSERT' && record.sender_id !== user) {
          const marks = { target_conversation_id: group, target_message_ids: [record.id] }
          void ask(token, 'rpc/mark_visible_messages_read', 'POST', marks)
        }
        // Also shared by all pages. Everybody but the sender reads each message, so 20 pages and
        // 200 messages end at 19 times 200, or 3,800.
        if (table === 'message_receipts' && record.read_at && ++read === (tokens.length - 1) * messages)
          allRead()
      })
    })
    // The position in lists gives each channel its own reference and topic.
    lists.forEach((tables, at) => {
      const postgres_changes = tables.map((table) => ({ event: '*', schema: 'public', table }))
      const payload = { config: { postgres_changes, private: false }, access_token: token }
      socket.send(JSON.stringify([String(at), String(at), `realtime:page-${at}`, 'phx_join', payload]))
    })
    await ready
    // Keeps the socket alive and also updates the device's row, a change that the service has to
    // pass on like others.
    const beat = () => {
      socket.send(JSON.stringify([null, 'h', 'phoenix', 'heartbeat', {}]))
      void ask(token, `devices?user_id=eq.${user}&signed_out_at=is.null`, 'PATCH', {
        last_seen_at: new Date().toISOString(),
      })
    }
    // spread out, as pages that were opened at different times
    setTimeout(() => (beat(), setInterval(beat, HEARTBEAT_MS)), Math.random() * HEARTBEAT_MS)
    return { token, user }
  }

  // Waits until every channel has answered, so no page misses the first messages.
  const pages = await Promise.all(tokens.map(open))
  const began = performance.now()
  // Put in place before the first message goes out, since the last mark may arrive while the loop
  // is still ending.
  const end = new Promise<void>((resolve) => (allRead = resolve))
  for (let number = 0; number < messages; number++) {
    // The pages take turns: of 20, number 21 falls to page 1. Each message is accepted before the
    // next is sent.
    const { token, user } = pages[number % pages.length]
    const text = { kind: 'text', ciphertext: 'x'.repeat(200), nonce: 'x'.repeat(32), aad: 'x'.repeat(80) }
    await ask(token, 'messages', 'POST', {
      id: crypto.randomUUID(),
      conversation_id: group,
      sender_id: user,
      ...text,
    })
  }
  await end
  // Exits only once the result has been handed over. The open sockets and timers would otherwise
  // keep the process running.
  process.send!({ delivered, milliseconds: performance.now() - began } satisfies End, () => process.exit())
})
