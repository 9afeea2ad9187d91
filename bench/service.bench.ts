/*
 * Measures the development service as its clients meet it: the time until an inserted message is
 * heard, the time to read from a very long chat, and the processor time for each change delivered.
 * Every figure is set beside a reference measured in the same run, so the limits are ratios and
 * depend less on the computer. For reading, the rows are put straight into the database while the
 * service is closed. For the processor time the service runs in this process and the pages in a
 * forked one, which tells when it is through.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { createClient } from '@supabase/supabase-js'
import { WebSocket, WebSocketServer } from 'ws'
import { openDatabase } from '../dev/service/database/index.ts'
import { type Service, startService } from '../dev/service/index.ts'
import { addDevice, connect, done, message } from '../dev/service/tests/person.ts'
import { type Bench, median } from './bench.ts'
import type { End, Start } from './service/pages.ts'
import { inFolder, startProcess } from './service/process.ts'

const TIMES = 200

type Reach = Pick<Service, 'url' | 'publicKey'>

const file = (name: string) => fileURLToPath(new URL(name, import.meta.url))
const rest = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Gives only the time and drops the result. An error goes through to the caller.
 */
async function timed(work: () => Promise<unknown>) {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/**
 * Signs somebody in anonymously and registers a device. The token is handed out as well, for those
 * who talk to the service without this client.
 */
async function visitor(service: Reach) {
  const client = connect(service)
  const { user, session } = await done(client.auth.signInAnonymously())
  const device = await addDevice(client, user!.id)
  return { client, id: user!.id, token: session!.access_token, device }
}

const title = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }

async function delivery(directory: string) {
  const service = await startProcess(directory)
  const [anna, boris] = [await visitor(service), await visitor(service)]
  const { conversation_id: chat } = await done(
    anna.client.rpc('create_direct', { target_user_id: boris.id }).single<{ conversation_id: string }>(),
  )
  // The subscription stays the same for all rounds, and each round puts its own function here.
  let arrived: (id: string) => void = () => {}
  // Nothing is inserted until the channel is subscribed. Any other status that comes first ends
  // the bench with an error.
  await new Promise<void>((resolve, reject) => {
    boris.client
      .channel('bench')
      .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'messages' }, ({ new: row }) =>
        arrived(row['id']),
      )
      .subscribe((status, error) =>
        status === 'SUBSCRIBED' ? resolve() : reject(error ?? new Error(status)),
      )
  })
  const echo = new WebSocketServer({ port: 0 })
  echo.on('connection', (socket) => socket.on('message', (data) => socket.send(data)))
  const socket = new WebSocket(`ws://127.0.0.1:${(echo.address() as { port: number }).port}`)
  await once(socket, 'open')

  const times = { delivered: [] as number[], echoed: [] as number[], inserted: [] as number[] }
  for (let round = 0; round < TIMES; round++) {
    const row = message(anna, chat, 'x'.repeat(300))
    // Compares the id, so an event of another row cannot end the round.
    const heard = new Promise<void>((resolve) => (arrived = (id) => id === row.id && resolve()))
    // Ends with the later of the two, the event or the answer to the insert.
    times.delivered.push(
      await timed(() => Promise.all([heard, done(anna.client.from('messages').insert(row))])),
    )
    // A short rest, so that what one measurement stirred up does not run into the next.
    await rest(10)
    // Sending and listening happen in the same turn of the event loop, so the echo cannot arrive
    // unheard.
    times.echoed.push(await timed(() => (socket.send(JSON.stringify(row)), once(socket, 'message'))))
    // the same columns' worth of text, in a table that no page listens to
    const { id, ciphertext, nonce, aad } = row
    const outside = {
      device_id: anna.device,
      user_id: anna.id,
      token: id + ciphertext,
      environment: nonce,
      bundle_id: aad,
    }
    // Clears the row of the round before, outside the measured time, so the table does not grow
    // with the rounds.
    await done(anna.client.from('device_voip_tokens').delete().eq('device_id', anna.device))
    await rest(10)
    times.inserted.push(
      await timed(() =>
        done(
          anna.client.from('device_voip_tokens').insert({ ...outside, updated_at: new Date().toISOString() }),
        ),
      ),
    )
    await rest(10)
  }
  await boris.client.removeAllChannels()
  socket.terminate()
  echo.close()
  await service.close()
  return {
    measured: median(times.delivered),
    reference: median(times.echoed) + median(times.inserted),
    unit: 'ms',
    atMost: 3,
  }
}

/**
 * The service runs twice on one folder: first to create the user and two groups through its own
 * interface, then to be measured. In between it is closed, and its database is opened directly to
 * fill in the rows.
 */
async function pages(directory: string) {
  let service = await startService({ directory })
  const { client, id, token } = await visitor(service)
  const make = () => done(client.rpc('create_group', { member_ids: [], ...title })) as Promise<string>
  const [long, short] = [await make(), await make()]
  await service.close()

  const database = await openDatabase({ directory: join(directory, 'database') })
  for (const [chat, count] of [
    [long, 1_000_000],
    [short, 1_000],
  ] as const) {
    // At most 100,000 rows a statement: the last for the long chat covers 900,001 to 1,000,000,
    // and the short chat needs only one, cut off at 1,000.
    for (let from = 1; from <= count; from += 100_000) {
      // as a restored backup comes in: no triggers, only rows
      await database.query(`set session_replication_role = replica;
        insert into public.messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad, created_at)
        select gen_random_uuid(), '${chat}', '${id}', 'text', repeat('x', 200), repeat('x', 32), repeat('x', 80),
          now() + n * interval '1 millisecond' from generate_series(${from}, ${Math.min(count, from + 99_999)}) n;
        set session_replication_role = origin;`)
    }
  }
  // Gives the query planner fresh figures about the table after so many rows came in at once.
  await database.query('analyze')
  await database.close()

  service = await startService({ directory })
  // Uses the token from before the restart, so the reader is the member who created both groups.
  const reader = createClient(service.url, service.publicKey, {
    auth: { persistSession: false, autoRefreshToken: false },
    global: { headers: { Authorization: `Bearer ${token}` } },
  })
  // Builds the query anew on each call and leaves sending it to the caller. The id as a second
  // order settles ties between equal times.
  const newest = (chat: string) =>
    reader
      .from('messages')
      .select('id,sender_id,kind,ciphertext,nonce,aad,created_at')
      .eq('conversation_id', chat)
      .is('deleted_at', null)
      .order('created_at', { ascending: false })
      .order('id', { ascending: false })
      .limit(120)
  // Finds a time halfway down the chat. Rows lie about a millisecond apart, so half their number
  // is also the distance in milliseconds: 500,000 for the long chat. The lookup is done once here,
  // and the returned function only reads the page.
  const middle = async (chat: string, count: number) => {
    const [row] = await done(newest(chat).limit(1))
    const time = new Date(Date.parse(row.created_at) - count / 2).toISOString()
    return () => newest(chat).or(`created_at.lt.${time},and(created_at.eq.${time},id.lt.${row.id})`)
  }
  const [fromLong, fromShort] = [await middle(long, 1_000_000), await middle(short, 1_000)]
  const times = { long: [] as number[], short: [] as number[] }
  for (let round = 0; round < TIMES; round++) {
    // Each figure is the sum of two reads made one after the other, the newest page and one from
    // the middle.
    times.long.push((await timed(() => done(newest(long)))) + (await timed(() => done(fromLong()))))
    times.short.push((await timed(() => done(newest(short)))) + (await timed(() => done(fromShort()))))
  }
  await service.close()
  return { measured: median(times.long), reference: median(times.short), unit: 'ms', atMost: 1.3 }
}

/** Processor time of the service for each change that reached a page, with everybody in one group. */
async function costPerEvent(people: number) {
  const service = await startService()
  const everybody = []
  for (let count = 0; count < people; count++) everybody.push(await visitor(service))
  const member_ids = everybody.map(({ id }) => id)
  const group = (await done(everybody[0].client.rpc('create_group', { member_ids, ...title }))) as string
  const tokens = everybody.map(({ token }) => token)
  // A process of its own, so that the work of the clients stays out of the processor time read
  // here.
  const child = fork(file('service/pages.ts'))
  const { url, publicKey } = service
  // Signing in and creating the group are over by now, but the pages connecting is counted.
  const begin = process.cpuUsage()
  // The number of people has to divide 4,000. Twenty get 200 messages and 200 get 20, so the marks
  // of reading come to much the same: 3,800 and 3,980.
  child.send({ url, publicKey, group, tokens, messages: 4_000 / people } satisfies Start)
  const [{ delivered }] = (await once(child, 'message')) as [End]
  const { user, system } = process.cpuUsage(begin)
  await service.close()
  // Node counts in microseconds: 3,000,000 of them over 60,000 changes are 0.05 ms each.
  return (user + system) / 1000 / delivered
}

const benches: Bench[] = [
  {
    name: 'a message reaches an open page',
    limit: 'at most 3 times a websocket echo and an insert that nobody listens to',
    run: () => inFolder(delivery),
  },
  {
    name: 'reading a chat of a million messages',
    limit: 'at most 1.3 times a chat of a thousand: the newest 120 and 120 from the middle',
    run: () => inFolder(pages),
  },
  {
    name: 'a group of 200 open pages talks',
    limit: 'costs at most 1.5 times what 20 pages cost, for each change that arrives',
    async run() {
      const reference = await costPerEvent(20)
      // Starts only after the small group is done, so the two do not share the processor.
      return { measured: await costPerEvent(200), reference, unit: 'ms', atMost: 1.5 }
    },
  },
]
export default benches
