/*
 * Measures the messaging engine in this process against a service started for the purpose: a text
 * on its way between two stores, a start from a full cache, and the heap after many chats were
 * opened. Each run goes through withPeople, which owns the folder, the service and the people, and
 * clears them away even when the work throws. The work seats a person at a messenger and waits for
 * its store to reach a state. It returns its figure beside a reference, which is either a barer
 * way of doing the same or a fixed allowance. Start and memory first fill a cache offline, then
 * open a new messenger on it.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

import { startService } from '../dev/service/index.ts'
import { tables } from '../src/messaging/backend/names.ts'
import { openDriver } from '../src/messaging/cache/driver.ts'
import { hashText } from '../src/messaging/crypto/index.ts'
import { createMessenger, type Messenger } from '../src/messaging/engine.ts'
import { createPerson, type Person } from '../src/messaging/testing/index.ts'
import type { Conversation, Message, MessengerState } from '../src/messaging/types.ts'
import { median, type Bench } from './bench.ts'

const MB = 1024 ** 2

const benches: Bench[] = [
  {
    name: 'from sendText to the text in the other store',
    limit: "median of 200 at most 1.5 times the service's own time from insert to event",
    run: () => withPeople(compareDelivery),
  },
  {
    name: 'start with 2,000 conversations cached',
    limit:
      'until the list shows at most twice the time for opening the cache and reading and parsing their rows',
    run: () => withPeople(compareStart),
  },
  {
    name: 'memory after opening 300 chats',
    limit: 'at most 30 MB more than after opening 10',
    run: () => withPeople(measureMemory),
  },
]

export default benches

type Arrive = () => Promise<Person>

/**
 * The work asks for as many people as it needs, and each gets a folder below the shared one.
 * Clearing up goes from the inside out: the people first, then the service they talk to, and last
 * the folder that holds their files.
 */
async function withPeople<T>(work: (arrive: Arrive) => Promise<T>): Promise<T> {
  const directory = await mkdtemp(join(tmpdir(), 'talvek-bench-'))
  const service = await startService({})
  const people: Person[] = []
  try {
    return await work(async () => {
      const person = await createPerson({ service, directory: join(directory, crypto.randomUUID()) })
      // Noted here so that the clearing up finds everybody, also those who arrived before a
      // failure.
      people.push(person)
      return person
    })
  } finally {
    await Promise.all(people.map((person) => person.kill()))
    await service.close()
    await rm(directory, { recursive: true, force: true })
  }
}

/**
 * Returns at once, before anything is loaded, so callers wait with until. Whoever calls this also
 * closes the messenger.
 */
function sitDown(person: Person): Messenger {
  const messenger = createMessenger(person.environment)
  messenger.selectUser(person.userId)
  return messenger
}

/** Until the state looks so; at once when it does already. */
function until({ store }: Messenger, holds: (state: MessengerState) => boolean): Promise<void> {
  return new Promise((resolve) => {
    const check = (state: MessengerState) => {
      if (!holds(state)) return
      stop()
      resolve()
    }
    const stop = store.subscribe(check)
    // Looked at by hand only after subscribing: a change in between cannot slip through, and stop
    // already has its value when check calls it.
    check(store.getState())
  })
}

async function compareDelivery(arrive: Arrive) {
  const [anna, boris, clara, david] = await Promise.all([arrive(), arrive(), arrive(), arrive()])
  const [a, b] = [sitDown(anna), sitDown(boris)]
  await Promise.all([a, b].map((one) => until(one, ({ loading }) => !loading)))
  const { id } = await a.startDirect(boris.userId)
  // Boris has to have heard of the conversation before he is asked to load its messages.
  await until(b, ({ conversations }) => conversations.length > 0)
  await Promise.all([a.ensureConversationMessages(id), b.ensureConversationMessages(id)])

  // Another pair does the bare inserts, so these rows do not land in the chat of Anna and Boris.
  const insert = await insertToEvent(clara, david)
  const measured: number[] = []
  const reference: number[] = []
  for (let n = 0; n < 200; n += 1) {
    const text = `Сообщение номер ${n}`
    const since = performance.now()
    // The wait begins before the text is sent. The number in the text makes it unique, so the
    // message of the round before cannot end this one.
    const arrived = until(b, ({ messages }) => messages[id]?.at(-1)?.plaintext === text)
    // Not awaited, because the clock stops when Boris has the text and not when the sender's call
    // returns.
    void a.sendText(id, text)
    await arrived
    measured.push(performance.now() - since)
    // One bare insert follows each text, so both medians come from the same stretch of time.
    reference.push(await insert())
  }
  a.close()
  b.close()
  return { measured: median(measured), reference: median(reference), unit: 'ms', atMost: 1.5 }
}

/** What the service itself needs: a row goes in at one client and comes out at another. */
async function insertToEvent(sender: Person, reader: Person) {
  const { backend } = sender.environment
  const { data } = await backend.rpc('create_direct', { target_user_id: reader.userId })
  const [{ conversation_id }] = data as { conversation_id: string }[]
  let heard = () => {}
  // Both listen as the messenger does: the service has the same to tell, to as many.
  await Promise.all([listen(sender, () => {}), listen(reader, () => heard())])
  return async () => {
    const since = performance.now()
    // Set before the insert goes out, as the event may come back before the answer to the insert
    // does.
    const event = new Promise<void>((resolve) => (heard = resolve))
    // Filler of fixed lengths: nothing is encrypted on this side of the comparison.
    const sealed = { ciphertext: 'x'.repeat(60), nonce: 'x'.repeat(32), aad: 'x'.repeat(150) }
    const row = {
      id: crypto.randomUUID(),
      conversation_id,
      sender_id: sender.userId,
      kind: 'text',
      ...sealed,
    }
    await Promise.all([backend.from('messages').insert(row), event])
    return performance.now() - since
  }
}

/**
 * Subscribes to changes of all listed tables but aiRooms, yet calls back only for new messages. It
 * resolves once the channel is subscribed, so no insert is made before somebody listens.
 */
function listen({ environment }: Person, messageArrived: () => void) {
  const feed = environment.backend.channel('bench')
  for (const table of Object.values(tables).filter((name) => name !== tables.aiRooms)) {
    feed.on('postgres_changes', { event: '*', schema: 'public', table }, ({ eventType }) => {
      if (table === tables.messages && eventType === 'INSERT') messageArrived()
    })
  }
  return new Promise<void>((resolve) => feed.subscribe((status) => status === 'SUBSCRIBED' && resolve()))
}

/**
 * Times lie a minute apart, so no two chats of a set share one.
 */
const chat = (n: number): Conversation => ({
  id: crypto.randomUUID(),
  type: 'direct',
  title: `Собеседник ${n}`,
  avatar: 'СО',
  memberCount: 2,
  unreadCount: 0,
  updatedAt: new Date(Date.UTC(2026, 0, 1) + n * 60_000).toISOString(),
  lastMessage: 'Последнее сообщение в этом чате',
  lastMessageKind: 'text',
  members: [{ id: crypto.randomUUID(), handle: `person_${n}`, displayName: `Собеседник ${n}` }],
})

/** Fills somebody's cache and gives them back as they start the next morning, without a network. */
async function nextMorning(person: Person, chats: Conversation[], messages: Record<string, Message[]>) {
  person.network.setOnline(false) // the service would say that there are no such chats
  // This messenger only serves to reach the cache in the way the engine does. It is closed again
  // before the one to be measured is made.
  const evening = sitDown(person)
  const cache = await evening.foundation.caches.selectLocalCacheActor(person.userId)
  await cache!.persist(chats, messages)
  evening.close()
}

async function compareStart(arrive: Arrive) {
  const person = await arrive()
  const chats = Array.from({ length: 2000 }, (_, n) => chat(n))
  await nextMorning(person, chats, {})
  const measured: number[] = []
  const reference: number[] = []
  // Start and reference alternate, and each run makes a new messenger, so none finds the list
  // already in a store.
  for (let run = 0; run < 15; run += 1) {
    let since = performance.now()
    const messenger = sitDown(person)
    // The list counts as shown when the store holds all 2,000 conversations. Nothing is drawn
    // here.
    await until(messenger, ({ conversations }) => conversations.length === chats.length)
    measured.push(performance.now() - since)
    messenger.close()
    since = performance.now()
    // The reference opens the same person's cache without an engine. The parsed rows are thrown
    // away, as only the time for them matters.
    const driver = await openDriver(person.environment.cache!, hashText(person.userId))
    for (const row of await driver.all('conversations')) JSON.parse(String(row.data))
    reference.push(performance.now() - since)
    await driver.close(false)
  }
  return { measured: median(measured), reference: median(reference), unit: 'ms', atMost: 2 }
}

async function measureMemory(arrive: Arrive) {
  const person = await arrive()
  const chats = Array.from({ length: 300 }, (_, n) => chat(n))
  const words = 'Довольно обычное сообщение, какие пишут друг другу каждый день. '
  // Eighty messages a chat, a second apart, all from the other member. The number at the end keeps
  // the texts different.
  const history = ({ id, members }: Conversation) =>
    Array.from({ length: 80 }, (_, n): Message => ({
      id: crypto.randomUUID(),
      conversationId: id,
      senderId: members[0].id,
      plaintext: words.repeat(3) + n,
      kind: 'text',
      createdAt: new Date(Date.UTC(2026, 0, 1) + n * 1000).toISOString(),
      status: 'sent',
    }))
  await nextMorning(person, chats, Object.fromEntries(chats.map((one) => [one.id, history(one)])))
  const messenger = sitDown(person)
  await until(messenger, ({ conversations }) => conversations.length === chats.length)

  const open = async (some: Conversation[]) => {
    for (const { id } of some) {
      person.openChat(id)
      void messenger.ensureConversationMessages(id)
      // The 80 has to agree with the length of history, or this waits without end. Chats are
      // opened strictly one after another.
      await until(messenger, ({ messages }) => messages[id]?.length === 80)
    }
  }
  // The first ten bring in what the engine needs in any case, so the later difference shows mainly
  // what the further chats leave behind.
  await open(chats.slice(0, 10))
  const before = await memoryAfterTrim()
  await open(chats)
  const after = await memoryAfterTrim()
  messenger.close()
  // A heap that shrank counts as 0. Growth of 12 MB gives 12 against 30, well below the factor of
  // 1.
  return { measured: Math.max(0, after - before) / MB, reference: 30, unit: 'MB', atMost: 1 }
}

/** Windows leave memory every 15 s. */
async function memoryAfterTrim() {
  // Twenty seconds leave room for one whole interval of 15.
  await new Promise((resolve) => setTimeout(resolve, 20_000))
  // The flag comes too late for the global object of this process, but a context made afterwards
  // has gc in it. Without a collection the figure would also count garbage.
  setFlagsFromString('--expose-gc')
  const collect = runInNewContext('gc') as () => void
  collect()
  return process.memoryUsage().heapUsed
}
