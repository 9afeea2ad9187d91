// What channels cost that grow, and the question every open page asks again and again.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { CloudMethod, CloudParams } from '../supabase/functions/_cloud/contract.ts'
import { type Service, startService } from '../dev/service/index.ts'
import { connect, done, message } from '../dev/service/tests/person.ts'
import { createCloudClient } from '../src/cloud/client/client.ts'
import { type Bench, median } from './bench.ts'

const TIMES = 200

async function reader(service: Service) {
  const client = connect(service)
  const { user } = await done(client.auth.signInAnonymously())
  const cloud = createCloudClient({ backend: client, fetch, origin: service.url })
  const change = <M extends CloudMethod>(method: M, params: CloudParams<M>) =>
    cloud.call(method, params, crypto.randomUUID())
  return { client, id: user!.id, ask: cloud.call, change }
}
type Reader = Awaited<ReturnType<typeof reader>>

/** A channel of one's own, with posts by somebody else. */
async function channel({ query }: Service, { change }: Reader, posts: number) {
  // With triggers off, nothing keeps `chats.sent` in step, so the query sets it to the number of
  // posts itself. Then it puts the role back, since that setting lasts as long as the session.
  // `now()` stands still within a statement; adding n milliseconds gives each post its own time
  // and a clear order.
  const { id } = await change('channels.create', {
    name: 'Канал',
    description: '',
    is_public: false,
    creates_join_request: false,
  })
  // as a restored backup comes in: no triggers, only rows
  await query(`set session_replication_role = replica;
    insert into cloud.messages (chat_id, sender_kind, sender_id, text, created_at)
    select '${id}', 'user', gen_random_uuid(), repeat('Запись ', 30), now() + n * interval '1 millisecond'
      from generate_series(1, ${posts}) n;
    update cloud.chats set sent = ${posts} where id = '${id}';
    set session_replication_role = origin;`)
  return id
}

async function inService<T>(work: (service: Service) => Promise<T>) {
  const directory = await mkdtemp(join(tmpdir(), 'talvek-bench-'))
  const service = await startService({ directory })
  try {
    return await work(service)
  } finally {
    // Closed first, so that the service no longer uses the directory when it is removed.
    await service.close()
    await rm(directory, { recursive: true, force: true })
  }
}

async function compare(measured: () => Promise<unknown>, reference: () => Promise<unknown>) {
  const times: [number[], number[]] = [[], []]
  for (let round = 0; round < TIMES; round++) {
    // Both in each round, one after the other, so that a slow moment of the machine touches both
    // medians. Callers add `atMost` as a ratio: 13 ms against 10 ms is just 1.3.
    for (const [index, work] of [measured, reference].entries()) {
      const start = performance.now()
      await work()
      times[index].push(performance.now() - start)
    }
  }
  return { measured: median(times[0]), reference: median(times[1]), unit: 'ms' }
}

const benches: Bench[] = [
  {
    name: 'opening a channel of 100,000 posts',
    limit: 'at most 1.3 times one of 100',
    run: () =>
      inService(async (service) => {
        const person = await reader(service)
        const [long, short] = [await channel(service, person, 100_000), await channel(service, person, 100)]
        // After so many inserts PostgreSQL's statistics are out of date, and the planner could
        // choose a poor way to read. Doing this now also leaves less for autovacuum to do during
        // the rounds.
        await service.query('vacuum analyze')
        // Gives back the work without starting it, so that `compare` can run it again and again
        // for one channel.
        const open = (chat_id: string) => async () => {
          await person.ask('getChat', { chat_id })
          await person.ask('history', { chat_id })
          await person.change('read', { chat_id })
        }
        return { ...(await compare(open(long), open(short))), atMost: 1.3 }
      }),
  },
  {
    name: 'asking for news of 100 channels, 1,000 unread posts each',
    limit: 'at most 8 times a plain read of 100 rows',
    run: () =>
      inService(async (service) => {
        const person = await reader(service)
        for (let count = 0; count < 100; count++) await channel(service, person, 1_000)
        const title = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
        const chat = await done(person.client.rpc('create_group', { member_ids: [], ...title }))
        // As many as the reference reads at once, so that its limit of 100 is really filled.
        for (let count = 0; count < 100; count++)
          await done(person.client.from('messages').insert(message(person, chat, 'x'.repeat(300))))
        await service.query('vacuum analyze')
        const poll = async () => {
          await person.ask('capabilities', {})
          const chats = await person.ask('inbox', {})
          // A wrong answer could be a quick one, so the time counts only if all 100 channels are
          // there with 1,000 unread posts each. They stay unread from round to round because
          // nothing here calls `read`.
          if (chats.length !== 100 || chats.some(({ unread }) => unread !== 1_000))
            throw new Error('Something is not counted.')
        }
        // One request for the newest rows of a single conversation, through the same client. The
        // poll makes two requests and counts 100,000 posts: 16 ms against 2 ms would be just the 8
        // times allowed.
        const rows = () =>
          done(
            person.client
              .from('messages')
              .select('id,sender_id,kind,ciphertext,nonce,aad,created_at')
              .eq('conversation_id', chat)
              .order('created_at', { ascending: false })
              .limit(100),
          )
        return { ...(await compare(poll, rows)), atMost: 8 }
      }),
  },
]
export default benches
