/*
 * Compares how soon a bot's program and an open page learn of a new message. Both halves of a
 * round run against the same service: first Boris writes to the bot, whose request for updates is
 * already waiting, then he writes to Clara, whose page listens to changes in the tables. The
 * medians of both series become the measured figure and its reference.
 */
import { ask, askAsBot, makeBot, visitor } from '../dev/service/tests/cloudPeople.ts'
import { done, message } from '../dev/service/tests/person.ts'
import { tables } from '../src/messaging/backend/names.ts'
import { type Bench, median } from './bench.ts'
import { inFolder, startProcess } from './service/process.ts'

const TIMES = 200

async function hearing(directory: string) {
  const service = await startProcess(directory)
  const [anna, boris, clara] = await Promise.all(
    ['anna', 'boris', 'clara'].map((name) => visitor(service, name)),
  )
  const { id: bot_id, token } = await makeBot(anna, 'bench_bot')
  const { id: chat_id } = await ask(boris, 'start', { bot_id })
  const { conversation_id: direct } = await done(
    boris.client.rpc('create_direct', { target_user_id: clara.id }).single<{ conversation_id: string }>(),
  )
  // a page listens to all that can change in its chats
  let arrived = () => {}
  const feed = clara.client.channel('bench')
  for (const table of Object.values(tables).filter((name) => name !== tables.aiRooms)) {
    feed.on('postgres_changes', { event: '*', schema: 'public', table }, (change) => {
      if (change.table === tables.messages && change.eventType === 'INSERT') arrived()
    })
  }
  // Messages are sent only once the subscription stands; an earlier insert could go unheard and
  // leave the round waiting.
  await new Promise<void>((resolve) => feed.subscribe((status) => status === 'SUBSCRIBED' && resolve()))

  const times = { bot: [] as number[], page: [] as number[] }
  let after = 1
  for (let round = 0; round < TIMES; round++) {
    // The request goes out 20 ms ahead, so that the clock covers the delivery and not the start of
    // the request.
    const waiting = askAsBot(service, token, 'updates', { after, wait: 25 })
    await new Promise((resolve) => setTimeout(resolve, 20))
    let since = performance.now()
    const text = `Сообщение номер ${round}`
    const sent = ask(boris, 'sendMessage', { chat_id, text, entities: [] })
    // The id just received becomes the `after` of the next round's request.
    after = (await waiting)[0].id
    times.bot.push(performance.now() - since)
    // Awaited outside the measured time, so that the sending is over before the other half begins.
    await sent

    // Put in place before the insert, so the event cannot come too early. Each round has a promise
    // of its own.
    const heard = new Promise<void>((resolve) => (arrived = resolve))
    since = performance.now()
    const written = done(boris.client.from('messages').insert(message(boris, direct, 'x'.repeat(60))))
    await heard
    times.page.push(performance.now() - since)
    await written
  }
  await service.close()
  // With 12 ms for the bot and 8 ms for the page the ratio is 1.5, within the limit of 2.
  return { measured: median(times.bot), reference: median(times.page), unit: 'ms', atMost: 2 }
}

const benches: Bench[] = [
  {
    name: "a bot's program hears of a message",
    limit: 'at most twice the time in which a text in a direct chat reaches an open page',
    run: () => inFolder(hearing),
  },
]
export default benches
