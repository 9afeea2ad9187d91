/*
 * Plays chats between three people through real clients and checks both what a query returns and
 * what the change feed and the typing channels deliver. Listeners are set up before the writes
 * they should hear, and a test waits for a certain change instead of a fixed time wherever there
 * is one to wait for. The people are shared by the tests, so each makes or fetches its own chat
 * and looks only at that.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import { connect, directChat, done, listen, message, type Person, register } from './person.ts'

/**
 * Serves twice: as what each listener subscribes to, and as what a page without a session must not
 * read.
 */
const tables = [
  'messages',
  'conversations',
  'profiles',
  'conversation_members',
  'message_receipts',
  'message_reactions',
]

let service: Service
let anna: Person
let boris: Person
let eve: Person

beforeAll(async () => {
  service = await startService()
  ;[anna, boris, eve] = await Promise.all([
    register(service, 'anna'),
    register(service, 'boris'),
    register(service, 'eve'),
  ])
})
afterAll(async () => {
  // Channels are left while the service still runs, so that no client tries to reconnect to a
  // closed one.
  await Promise.all([anna, boris, eve].map(({ client }) => client.removeAllChannels()))
  await service.close()
})

test('two people find each other and talk; a third learns nothing of it', async () => {
  // The feed brings only what changes after the subscription, so all three must listen before
  // anything happens.
  const [atAnna, atBoris, atEve] = await Promise.all(
    [anna, boris, eve].map((person) => listen(person, tables)),
  )

  // Cyrillic letters find a handle in Latin ones.
  const [found] = await done(anna.client.rpc('search_profiles', { handle_query: 'бор' }))
  expect(found).toMatchObject({ id: boris.id, handle: 'boris' })
  const chat = await directChat(anna, boris)
  // Boris learns of the chat from his own membership row, without asking for it.
  await atBoris.until(
    ({ table, new: row }) =>
      table === 'conversation_members' && (row as { user_id?: string }).user_id === boris.id,
  )

  const hello = message(anna, chat, 'привет')
  await done(anna.client.from('messages').insert(hello))
  const change = await atBoris.until(({ table, eventType }) => table === 'messages' && eventType === 'INSERT')
  expect(change.new).toMatchObject(hello)

  // the time is one text everywhere, since pages compare it as text
  const [row] = await done(boris.client.from('messages').select('id,created_at').eq('conversation_id', chat))
  // The feed and the query must write the time the same way, down to the last character.
  expect(row).toEqual({ id: hello.id, created_at: (change.new as { created_at: string }).created_at })
  expect(await done(boris.client.rpc('get_unread_counts'))).toEqual([
    { conversation_id: chat, unread_count: 1 },
  ])

  const read = { target_conversation_id: chat, target_message_ids: [hello.id] }
  expect(await boris.client.rpc('mark_visible_messages_read', read)).toMatchObject({ data: 0 })
  // A receipt may be heard before it is marked as read; such a change is passed over until one has
  // `read_at`.
  await atAnna.until(
    ({ table, new: row }) => table === 'message_receipts' && Boolean((row as { read_at?: string }).read_at),
  )

  const answer = message(boris, chat, 'и тебе')
  await done(boris.client.from('messages').insert(answer))
  await atAnna.until(({ new: row }) => (row as { id?: string }).id === answer.id)
  await done(boris.client.from('messages').delete().eq('id', answer.id).select('id'))
  // The old row of a deletion holds the id and nothing else, which `toEqual` checks strictly. A
  // page can remove the message by it, but nobody learns more.
  expect(
    (await atAnna.until(({ table, eventType }) => table === 'messages' && eventType === 'DELETE')).old,
  ).toEqual({
    id: answer.id,
  })

  // Eve hears of her own rows: the feed works for her, and her list ends after all of the above
  await done(eve.client.rpc('save_profile_name', { given_name: 'Ева', family_name: '' }))
  await atEve.until(({ table }) => table === 'profiles')
  // Exactly one change. Anything from the chat of the other two would stand in this list before
  // it.
  expect(atEve.heard.map(({ table }) => table)).toEqual(['profiles'])
  expect(await done(eve.client.from('messages').select('id').eq('conversation_id', chat))).toEqual([])

  // and a page without a session gets errors: an empty list would tell it that it is in no chat
  const stranger = connect(service)
  // 42501 is PostgreSQL's code for missing rights.
  for (const table of tables) expect((await stranger.from(table).select('*')).error?.code).toBe('42501')
  expect((await stranger.rpc('get_unread_counts')).error?.code).toBe('42501')
})

test('reads go on from where a page ends, also between equal times', async () => {
  const chat = await directChat(anna, eve)
  const sent = Array.from({ length: 5 }, () => message(anna, chat))
  await done(anna.client.from('messages').insert(sent))
  // Builds a new query each time, since every further page adds a condition of its own. Ordering
  // by id as well gives rows of the same time a fixed place.
  const page = () =>
    eve.client
      .from('messages')
      .select('id,created_at')
      .eq('conversation_id', chat)
      .is('deleted_at', null)
      .order('created_at', { ascending: false })
      .order('id', { ascending: false })
      .limit(2)
  const seen = await done(page())
  // Five rows by two make pages of 2, 2 and 1.
  while (seen.length < 5) {
    const { id, created_at: time } = seen.at(-1)!
    // Takes rows that are older, or of the same time with a smaller id. With the time alone, rows
    // that share the time of the last one seen would be skipped.
    const next = await done(page().or(`created_at.lt.${time},and(created_at.eq.${time},id.lt.${id})`))
    // An empty page would otherwise keep the loop running forever.
    expect(next.length).toBeGreaterThan(0)
    seen.push(...next)
  }
  // Newest first is the order of sending turned round, with no row missing or doubled.
  expect(seen.map(({ id }) => id)).toEqual(sent.map(({ id }) => id).toReversed())
})

test('a row asked for alone comes alone, or the request leaves nothing behind', async () => {
  const chat = await directChat(anna, eve)
  const pair = [message(anna, chat), message(anna, chat)]
  // `single` wants exactly one row and two come back, so the whole insert must be undone.
  const { error } = await anna.client.from('messages').insert(pair).select('id').single()
  expect(error?.code).toBe('PGRST116')
  const ids = pair.map(({ id }) => id)
  // Anna asks for her own messages, so an empty list means that they are not there, not that she
  // may not see them.
  expect(await done(anna.client.from('messages').select('id').in('id', ids))).toEqual([])
})

test('who types is heard by the other side only, and no longer by who left', async () => {
  const group = await done(
    anna.client.rpc('create_group', {
      member_ids: [boris.id],
      encrypted_title: 'x',
      encrypted_title_nonce: 'x',
      encrypted_title_aad: 'x',
    }),
  )
  const heard: string[] = []
  // `person` listens on the channel of `speaker`. What arrives is noted as `boris typing`, and a
  // refused join rejects with the status as its message.
  const join = (person: Person, speaker: Person) =>
    new Promise<ReturnType<typeof person.client.channel>>((resolve, reject) => {
      const channel = person.client.channel(`activity:${group}:${speaker.id}`, { config: { private: true } })
      channel.on('broadcast', { event: 'activity' }, ({ payload }) =>
        heard.push(`${person.handle} ${payload.kind}`),
      )
      channel.subscribe((status) => (status === 'SUBSCRIBED' ? resolve(channel) : reject(new Error(status))))
    })
  const say = async (channel: Awaited<ReturnType<typeof join>>, kind: string) => {
    await channel.send({ type: 'broadcast', event: 'activity', payload: { kind } })
    // Nothing tells when a broadcast has reached everybody, so this gives an unwanted one 50 ms to
    // show up.
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  const [own, atBoris] = await Promise.all([join(anna, anna), join(boris, anna)])
  await expect(join(eve, anna)).rejects.toThrow('CHANNEL_ERROR')
  await say(own, 'typing')
  // Boris may listen on Anna's channel but not speak there; otherwise `anna forged` would be in
  // the list.
  await say(atBoris, 'forged')
  expect(heard).toEqual(['boris typing'])
  // Subscribed before the removal, so that the change cannot be missed.
  const feed = await listen(boris, ['conversation_members'])
  await done(
    anna.client.rpc('remove_group_member', { target_conversation_id: group, target_user_id: boris.id }),
  )
  // Leaving sets `left_at` on the membership row. Only after that must Boris's open channel be
  // silent.
  await feed.until(({ new: row }) => Boolean((row as { left_at?: string }).left_at))
  await say(own, 'voice')
  expect(heard).toEqual(['boris typing'])
})
