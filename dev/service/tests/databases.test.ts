/*
 * Connects real database servers to a room through the service, then reads them as people and as
 * the room's agent do. One service, one person, one room and one scripted model are shared by all
 * the tests. The engine tests run once for Postgres and, where MariaDB is at hand, once for it.
 * Within an engine their order matters: the first test makes the connection that later ones read,
 * and the last one disconnects it. After them come servers that misbehave or refuse, and a kind of
 * service that can't be connected.
 */
import { type AddressInfo, createServer } from 'node:net'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import type { DatabaseOverview } from '../../../supabase/functions/_brain/rules/services.ts'
import type { AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'
import { startScriptedModel } from '../../../supabase/functions/_brain/testing/model.ts'
import type { Access } from '../../../supabase/functions/_services/databases/database.ts'
import { openDatabase } from '../../../supabase/functions/_services/databases/open.ts'
import { startSshServer } from '../../../supabase/functions/_services/testing/sshServer.ts'
import { hasMariadb, startMariadb } from '../database/tests/mariadb.ts'
import { startPostgres } from '../database/tests/postgres.ts'
import { type Service, startService } from '../index.ts'
import { aiRoom } from './aiRoom.ts'
import { done, type Person, refusal, register } from './person.ts'

let service: Service
let anna: Person
let place: Awaited<ReturnType<typeof aiRoom>>
let model: Awaited<ReturnType<typeof startScriptedModel>>

// The model starts first because its address goes into the environment, and the environment is
// filled before the service starts.
beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  Object.assign(process.env, {
    TALVEK_LOCAL_ADDRESSES: '1',
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
  })
  service = await startService()
  anna = await register(service, 'anna')
  place = await aiRoom(service, anna, [])
})
afterAll(async () => {
  await service.close()
  await model.close()
})

/**
 * The body is spread last, so a caller can replace the project or the room. A field given as
 * undefined vanishes when the body becomes JSON, which is how a test leaves the room out.
 */
const call = <T extends object>(action: string, body: object) =>
  anna.client.functions.invoke<T>('ai-connection-manage', {
    body: { action, projectId: place.project, roomId: place.room, ...body },
  })
type Connected = { connection: { id: string; display_name: string; status: string } }
/**
 * The response is returned as it came: callers pass it to done when it should succeed and to
 * refusal when it shouldn't.
 */
const connect = (credentials: object, connectionName = 'Касса') =>
  call<Connected>('connect', { connectionType: 'subscription-backend', connectionName, credentials })

/**
 * Both engines run the same statements, so they keep to SQL that both understand. The rows serve
 * the searches below: id 17 contains a 7 without being 7, one note has a percent sign, another is
 * null, and the thirty streets are more than one answer shows.
 */
const SHOP = [
  'create table customers (id int primary key, email varchar(100), password_hash varchar(100))',
  'create table orders (id int, status varchar(10), note varchar(100))',
  'create table streets (name varchar(100))',
  `insert into streets values ${Array.from({ length: 30 }, () => "('Улица')").join(', ')}`,
  `insert into customers values (1, 'Anna@example.org', 'hunter2'), (17, 'boris@example.org', 'x')`,
  `insert into orders values (7, 'paid', '100% wool'), (8, 'open', null), (9, 'paid', 'for anna')`,
]

/**
 * Each start returns a port, a login and a stop function, which is all the shared tests need to
 * know about an engine. The filter at the end keeps Postgres in every run and drops mysql where
 * MariaDB is missing.
 */
const engines = [
  {
    engine: 'postgres' as const,
    async start() {
      const server = await startPostgres()
      // A Postgres connection belongs to one database, so this one only creates shop, and a second
      // one, opened on shop, fills it.
      const admin = server.admin()
      await admin.connect()
      await admin.query('create database shop')
      await admin.end()
      const shop = server.admin('shop')
      await shop.connect()
      // Joined by semicolons, the statements go as a single query, which Postgres accepts as long
      // as it has no parameters.
      await shop.query(SHOP.join(';'))
      await shop.end()
      const port = Number(new URL(server.url('shop')).port)
      return { port, username: 'postgres', password: 'password', stop: server.stop }
    },
  },
  {
    engine: 'mysql' as const,
    async start() {
      // Anna's rights cover shop alone but include writing, so the refused delete further down
      // can't be put down to missing rights.
      const login = [`create user anna identified by 'a word'`, 'grant all on shop.* to anna']
      const server = await startMariadb(['create database shop', 'use shop', ...SHOP, ...login])
      return { ...server, username: 'anna', password: 'a word' }
    },
  },
].filter(({ engine }) => engine === 'postgres' || hasMariadb())

describe.each(engines)('$engine', ({ engine, start }) => {
  // Filled by beforeAll, while the connection is set by the first test; the tests after it that
  // use the connection can't run by themselves.
  let server: Awaited<ReturnType<typeof start>>
  let connection: string
  beforeAll(async () => {
    server = await start()
  })
  afterAll(() => server.stop())

  // A function and not a constant, because the describe body runs before beforeAll has started the
  // server.
  const given = () => ({
    databaseProvider: engine,
    databaseHost: '127.0.0.1',
    databasePort: String(server.port),
    databaseUsername: server.username,
    databasePassword: server.password,
    databaseName: 'shop',
  })
  const look = (body: object) =>
    call<{ overview: DatabaseOverview }>('inspect', { connectionId: connection, ...body })

  test('is connected once it let us in, and tells everything but its password', async () => {
    // Each case changes one field of credentials that otherwise work, so the error can come only
    // from that field.
    const cases: [object, string][] = [
      [{ databasePassword: 'a guess' }, 'PROVIDER_REJECTED_DATABASE'],
      [{ databaseName: 'nothing' }, 'PROVIDER_REJECTED_DATABASE'],
      [{ databasePort: '1' }, 'DATABASE_UNREACHABLE'],
      [{ databaseHost: 'no such host' }, 'DATABASE_HOST_INVALID'],
    ]
    for (const [more, error] of cases) {
      expect(await refusal(connect({ ...given(), ...more }))).toMatchObject({ status: 400, error })
    }
    const made = (await done(connect(given(), engine))).connection
    expect(made).toMatchObject({
      display_name: expect.stringMatching(`SQL · ${engine}`),
      status: 'connected',
    })
    // as after a lost answer
    expect((await done(connect(given(), engine))).connection).toEqual(made)
    // The same name with the same credentials gave back the existing connection. Here the host is
    // written differently, so the name counts as taken, even though localhost is this same
    // machine.
    const elsewhere = { ...given(), databaseHost: 'localhost' }
    expect(await refusal(connect(elsewhere, engine))).toMatchObject({ error: 'CONNECTION_NAME_EXISTS' })
    // From here on the tests of this engine read through this connection.
    connection = made.id
    const { credentials } = await done(call<{ credentials: object }>('details', { connectionId: connection }))
    expect(credentials).toMatchObject({
      connectionName: engine,
      databaseProvider: engine,
      databaseName: 'shop',
    })
    // The whole answer is searched, whatever field the password might be in. For Postgres the
    // password is the word itself, so even a key containing it in small letters would fail this
    // check.
    expect(JSON.stringify(credentials)).not.toContain(server.password)
  })

  test('is there for the rooms of its project, wherever somebody connects it', async () => {
    const wish = {
      connectionType: 'subscription-backend',
      connectionName: `${engine} 2`,
      credentials: given(),
    }
    // The undefined room replaces the one that call puts in, so the request names only the
    // project. The grant for the project's room must appear all the same.
    const { connection: made } = await done(call<Connected>('connect', { ...wish, roomId: undefined }))
    const rooms = await service.query(
      'select conversation_id as room from ai_room_connection_grants where connection_id = $1',
      [made.id],
    )
    expect(rooms).toEqual([{ room: place.room }])
  })

  test.each<[body: object, found: Partial<DatabaseOverview>]>([
    [
      { inspectionKind: 'table_list' },
      {
        tables: [
          { name: 'customers', columns: ['id', 'email', 'password_hash'] },
          { name: 'orders', columns: ['id', 'status', 'note'] },
          { name: 'streets', columns: ['name'] },
        ],
      },
    ],
    [
      { inspectionKind: 'table_totals', tableName: 'Orders' },
      {
        tables: [
          {
            name: 'orders',
            total: 3,
            statuses: [
              { status: 'paid', count: 2 },
              { status: 'open', count: 1 },
            ],
          },
        ],
      },
    ],
    [
      { queryText: 'ANNA' },
      {
        tables: [
          { name: 'customers', total: 1 },
          { name: 'orders', total: 1 },
        ],
        rows: [
          [
            ['customers.id', '1'],
            ['customers.email', 'Anna@example.org'],
          ],
          [
            ['orders.id', '9'],
            ['orders.status', 'paid'],
            ['orders.note', 'for anna'],
          ],
        ],
      },
    ],
    // a number is no part of another one, and a sign stands for itself
    [{ queryText: '7', tableName: 'customers' }, { rows: [] }],
    // twenty of them are shown
    [{ queryText: 'Улица' }, { tables: [{ name: 'streets', total: 30 }] }],
    [{ queryText: '0%' }, { tables: [{ name: 'orders', total: 1 }] }],
    [{ queryText: `x' or '1'='1` }, { rows: [] }],
    [{ queryText: 'hunter' }, { rows: [] }],
  ])('%j is read', async (body, found) => {
    // A case that names no inspectionKind is a search; the first two replace this default with
    // their own.
    const { overview } = await done(look({ inspectionKind: 'related_records', ...body }))
    expect(overview).toMatchObject({ database: 'shop', ...found })
  })

  test('an agent of the room looks into it and answers from what it found', async () => {
    const input = { connectionId: connection, search: 'boris@example.org' }
    // The script looks at the last message. At first that is the prompt, so the model calls the
    // tool; once the tool's result is last, it gives its final answer and the run ends.
    model.say(({ messages }) =>
      messages.at(-1)!.role === 'tool' ? 'Нашёлся.' : { calls: [{ tool: 'database_read', input }] },
    )
    const body = { conversationId: place.room, prompt: 'Есть ли Борис?', requestKey: engine, locale: 'ru' }
    const answer = await done(anna.client.functions.invoke<AiRunResult>('ai-agent-run', { body }))
    expect(answer.finalAnswer).toBe('Нашёлся.')
    // The last request to the model ends with the tool's result, so this is exactly what the agent
    // was told: the one matching row, its id as text, and no password_hash.
    const told = model.asked.at(-1)!.messages.at(-1)!.content
    expect(told).toBe('Database shop\ncustomers; 1 found\n{"id":"17","email":"boris@example.org"}')
  })

  test('an agent shows what people want to see themselves, only from a service of its room, and asks where it has to', async () => {
    const ask = async (input: object) => {
      // The second reply is used only if the tool's result goes back to the model, so seeing it as
      // the final answer shows that the tool ended in words and not in an action.
      model.say(({ messages }) =>
        messages.at(-1)!.role === 'tool' ? 'Нельзя.' : { calls: [{ tool: 'database_show', input }] },
      )
      // A new key for each run, since the same wish is sent twice below and the second must be a
      // run of its own.
      const body = { conversationId: place.room, locale: 'ru', requestKey: crypto.randomUUID() }
      return done(
        anna.client.functions.invoke<AiRunResult>('ai-agent-run', { body: { ...body, prompt: 'Заказы?' } }),
      )
    }
    // A random id belongs to no connection of the room, so the model hears of it and no action
    // reaches the person.
    const strange = await ask({ connectionId: crypto.randomUUID(), table: 'orders' })
    expect([strange.finalAnswer, strange.databaseAction]).toEqual(['Нельзя.', undefined])

    const wish = { connectionId: connection, table: 'orders' }
    const { databaseAction: action } = await ask(wish)
    expect(action).toMatchObject({ connectionId: connection, roomId: place.room, projectId: place.project })
    // The action is carried out as a page would do it: its fields become the body of an
    // inspection, with its kind as the inspectionKind, and the table's three orders come back.
    const { overview } = await done(look({ ...action, inspectionKind: action!.kind }))
    expect(overview.tables).toMatchObject([{ name: 'orders', total: 3 }])

    // The flag lives in the service's own database, which both engines share. It is set back below
    // because the next engine's run expects an action without approval first.
    const setDanger = async (is: boolean) =>
      service.query(`update private.ai_tools set dangerous = $1 where key = 'database.show'`, [is])
    await setDanger(true)
    const asked = await ask(wish)
    // Now the run stops to wait for approval. The summary names the table, and no action is handed
    // out yet.
    expect(asked).toMatchObject({ runtime: { status: 'waiting_approval' } })
    expect(asked.approval?.summary).toMatch(/SQL · .* · orders$/)
    expect(asked.databaseAction).toBeUndefined()
    await setDanger(false)
  })

  test('takes no other name than its own, and nothing that would change it', async () => {
    const name = 'orders; drop table orders'
    expect(await refusal(look({ inspectionKind: 'x', tableName: name }))).toMatchObject({ status: 400 })
    // This opens the database without going through the service, with the port and login that
    // start returned. The login may write, so the refusal below comes from how the connection is
    // opened.
    const access: Access = { engine, host: '127.0.0.1', database: 'shop', ...server }
    const database = await openDatabase({ setting: () => '1' } as never, access)
    // The dot in the pattern takes a space or a hyphen, as the engines word this refusal
    // differently.
    await expect(database.read('delete from orders')).rejects.toThrow(/read.only/i)
    database.close()
  })

  test('is forgotten with everything that opened it', async () => {
    expect(await done(call('disconnect', { connectionId: connection }))).toEqual({ ok: true })
    expect(await refusal(look({ inspectionKind: 'table_list' }))).toMatchObject({ status: 403 })
    // A select without columns is valid in Postgres and gives an empty object per row, so an empty
    // list means that no secret is left.
    const kept = await service.query('select from private.ai_secrets where connection_id = $1', [connection])
    expect(kept).toEqual([])
  })
})

// A small server speaks just enough of the Postgres protocol to log a client in and then answers
// its first query with rows that go on and on.
test('a made-up database that never stops talking is cut off', async () => {
  // One type byte, then a length that counts its own four bytes but not the type, then the
  // content. For 'Z' with the one byte 'I' the length is 5.
  const message = (kind: string, content: Buffer) => {
    const length = Buffer.alloc(4)
    length.writeInt32BE(content.length + 4)
    return Buffer.concat([Buffer.from(kind), length, content])
  }
  // One column whose value is a megabyte long: the bytes 0, 16, 0, 0 are the length 16 × 65,536 =
  // 1,048,576, the same as 1 << 20.
  const row = message('D', Buffer.concat([Buffer.from([0, 1, 0, 16, 0, 0]), Buffer.alloc(1 << 20, 'x')]))
  let sent = 0
  const server = createServer((socket) => {
    // A client that cuts the connection can raise an error on this socket, and without a listener
    // that would bring down the test process.
    socket.on('error', () => {})
    socket.on('data', (said) => {
      // A client's request for TLS is eight bytes long, and N declines it, so the client goes on
      // in plain text.
      if (said.length === 8) return socket.write('N') // nothing is sealed here
      // 81 is the letter Q, a query. Anything else here is taken for the start of a session and
      // answered with "logged in" and "ready".
      if (said[0] !== 81)
        return socket.write(Buffer.concat([message('R', Buffer.alloc(4)), message('Z', Buffer.from('I'))]))
      // Describes the single column: its name x, the zero that ends the name, and 18 bytes of
      // zeros for the column's remaining fields.
      socket.write(message('T', Buffer.concat([Buffer.from([0, 1]), Buffer.from('x'), Buffer.alloc(19)])))
      const talk = () => {
        // The limit lets the test end even if the client never hangs up. It lies above the 1,500
        // checked below, so running into it still fails the test.
        while (sent < 2_000 && !socket.destroyed) {
          sent += 1
          // When the buffer is full, the next row waits for drain. So sent follows what the client
          // really takes in, and the rows don't pile up in memory.
          if (!socket.write(row)) return socket.once('drain', talk)
        }
      }
      talk()
    })
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const access = {
    engine: 'postgres',
    host: '127.0.0.1',
    username: 'x',
    password: 'x',
    database: 'x',
  } as const
  const { port } = server.address() as AddressInfo
  // Opening alone has to fail: the client is cut off before the caller gets a database to read
  // from.
  await expect(openDatabase({ setting: () => '1' } as never, { ...access, port })).rejects.toThrow(
    'unreachable',
  )
  // More than ten rows show that the flood had really begun, and fewer than 1,500 that it was
  // stopped before the server ran out.
  expect(sent).toBeGreaterThan(10)
  expect(sent).toBeLessThan(1_500)
  server.close()
})

test('a server without a readable configuration, and services that nobody can try, are not connected', async () => {
  const server = await startSshServer()
  const ssh = { databaseProvider: 'mysql_ssh', sshHost: '127.0.0.1', sshPort: String(server.port) }
  // The first two reach for SSH with a wrong password and with a port where nothing should listen.
  // The last is refused with a sentence, of which only the beginning is compared.
  const cases: [object, string][] = [
    [{ ...ssh, sshUsername: 'anna', sshPassword: 'a guess' }, 'SSH_REJECTED'],
    [{ ...ssh, sshPort: '1', sshUsername: 'anna', sshPassword: 'x' }, 'SSH_UNREACHABLE'],
    [{ databaseProvider: 'https', endpointUrl: 'https://example.org', bearerToken: 'x' }, 'К такой базе'],
  ]
  for (const [credentials, error] of cases) {
    expect(await refusal(connect(credentials))).toMatchObject({ error: expect.stringContaining(error) })
  }
  await server.close()
  const stripe = call('connect', { connectionType: 'stripe', connectionName: 'Stripe', credentials: {} })
  expect(await refusal(stripe)).toMatchObject({ status: 400, error: 'Этот сервис пока не подключается.' })
})
