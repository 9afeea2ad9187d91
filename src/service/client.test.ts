/*
 * Tests the backend client together with its deadlines, error texts and session keeping. Most
 * tests talk to a small local HTTP server, which answers known paths from a table and leaves
 * others hanging; the session test replaces the global fetch instead, to play a service whose
 * clock differs from the computer's. Fake timers and stubs are put back inside the tests that set
 * them, since all tests here share one process and one server.
 */
import { createServer } from 'node:http'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { fetchWithAuthDeadline } from './authDeadline.ts'
import { createBackendClient } from './client.ts'
import { withRequestDeadline } from './deadlines.ts'
import { answer } from './requests.ts'
import { errorText } from '../ui/errorText.ts'

/**
 * The two error shapes of functions stand here side by side, a plain string and an object with
 * code and message, next to a body that isn't JSON. A path that isn't listed gets no answer at
 * all, which is what the deadline tests need.
 */
const answers: Record<string, [status: number, body: string]> = {
  '/functions/v1/refuses': [409, '{"error":"Имя уже занято"}'],
  '/functions/v1/cloud': [400, '{"ok":false,"error":{"code":"LIMIT","message":"Слишком часто"}}'],
  '/functions/v1/breaks': [502, '<html>Bad gateway</html>'],
  '/rest/v1/rpc/refuses': [
    403,
    '{"code":"42501","message":"Нет прав для приглашения","details":null,"hint":"for_people"}',
  ],
  '/rest/v1/rpc/breaks': [
    400,
    '{"code":"22P02","message":"invalid input syntax for type uuid","details":null,"hint":null}',
  ],
  '/auth/v1/logout': [204, ''],
}
/**
 * Paths are noted before the answer is looked up, so hanging requests are found here too.
 */
const asked: string[] = []
const server = createServer((request, response) => {
  asked.push(request.url!)
  const answer = answers[request.url!]
  if (!answer) return // never answers
  response.writeHead(answer[0], { 'content-type': 'application/json' }).end(answer[1])
})
let url = ''

beforeAll(async () => {
  // Port 0 lets the system choose a free one; the address is known only once the server listens.
  await new Promise<void>((done) => void server.listen(0, '127.0.0.1', done))
  const address = server.address()
  if (address && typeof address === 'object') url = `http://127.0.0.1:${address.port}`
})
afterAll(() => {
  // Connections of requests that were left unanswered would otherwise hold up the closing.
  server.closeAllConnections()
  server.close()
})

test('people read what the service says to them, and nothing that it says of itself', async () => {
  const nothing = { get: async () => null, set: async () => {}, remove: async () => {} }
  const client = createBackendClient({ url, key: 'key', projectRef: 'test', secure: nothing })
  // A function call gives its error back as a value, while answer rejects; both helpers turn that
  // into a plain value for the table below.
  const calling = async (name: string) => (await client.functions.invoke(name)).error as Error
  const asking = (name: string) => answer(client.rpc(name)).catch((error: unknown) => error)

  // Both database errors carry a message, yet only the one with the hint "for_people" and code
  // 42501 is shown as written. The other, like the HTML page and the technical errors, ends in the
  // fallback text.
  const shown: [error: unknown, text: string][] = [
    [await calling('refuses'), 'Имя уже занято'],
    [await calling('cloud'), 'Слишком часто'],
    [await calling('breaks'), 'Проверьте соединение'],
    [await asking('refuses'), 'Нет прав для приглашения'],
    [await asking('breaks'), 'Проверьте соединение'],
    [new Error('Файл слишком большой'), 'Файл слишком большой'],
    [new Error('request_timeout'), 'Проверьте соединение'],
    [new TypeError('Failed to fetch'), 'Проверьте соединение'],
  ]
  for (const [error, text] of shown) expect(errorText(error, 'Проверьте соединение')).toBe(text)
  // The code from the body has to survive on the error, next to the message.
  expect(await calling('cloud')).toMatchObject({ code: 'LIMIT' })
})

test('a request that takes too long fails, and is ended on the wire', async () => {
  let signal: AbortSignal | undefined
  // The signal is caught on its way into fetch, to prove that the deadline aborts the request
  // itself and doesn't merely stop waiting for it.
  const waiting = withRequestDeadline((given) => fetch(`${url}/slow`, { signal: (signal = given) }), 50)
  await expect(waiting).rejects.toThrow('request_timeout')
  expect(signal?.aborted).toBe(true)
})

test('sign-in requests: ended by their caller or by the deadline, others run on', async () => {
  // A 204 response must be rebuilt with a null body: the Response constructor throws if it is
  // given even an empty string for that status.
  expect((await fetchWithAuthDeadline(`${url}/auth/v1/logout`)).status).toBe(204)

  // Already aborted before the call, so it fails without reaching the server.
  const ended = fetchWithAuthDeadline(`${url}/auth/v1/never`, { signal: AbortSignal.abort() })
  await expect(ended).rejects.toThrow()
  expect(asked).not.toContain('/auth/v1/never')

  const leaving = new AbortController()
  const left = fetchWithAuthDeadline(`${url}/auth/v1/token`, { signal: leaving.signal })
  leaving.abort()
  await expect(left).rejects.toThrow(/abort/i)

  // Only the timeout functions are faked, and before the call, so that the deadline's timer
  // belongs to the fake clock. Advancing by 30,000 ms reaches AUTH_MS at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const late = fetchWithAuthDeadline(`${url}/auth/v1/user`).catch((error: Error) => error.message)
  vi.advanceTimersByTime(30_000)
  vi.useRealTimers()
  expect(await late).toBe('request_timeout')
})

test('a clock that is hours off, or is set back, neither renews a session all the time nor lets it die; the service ends it', async () => {
  // The number of the token in force, written into the token's last part. Raising it makes the
  // token that the client holds outdated, and the chats path then answers 401.
  let valid = 0
  let isEnded = false
  const jwt = () => ['{"alg":"HS256"}', '{"sub":"1"}', `token ${valid}`].map((part) => btoa(part)).join('.')
  const asked: string[] = []
  const answering = vi.fn(async (input: RequestInfo | URL, init?: RequestInit) => {
    const { pathname } = new URL(input instanceof Request ? input.url : input)
    asked.push(pathname)
    if (pathname === '/rest/v1/chats') {
      const isCurrent = new Headers(init?.headers).get('authorization') === `Bearer ${jwt()}`
      return new Response('[]', { status: isCurrent ? 200 : 401 })
    }
    if (isEnded) return Response.json({}, { status: pathname.endsWith('logout') ? 403 : 400 })
    valid += 1
    // The end is given by the service's clock. Read on a computer five hours ahead, a session of
    // one hour would seem to have ended four hours ago; fetchWithAuthDeadline removes expires_at
    // so that expires_in counts.
    const times = { expires_in: 3600, expires_at: Math.round(SERVICE_TIME / 1000) + 3600 }
    return Response.json({
      access_token: jwt(),
      ...times,
      refresh_token: 'next',
      token_type: 'bearer',
      user: {},
    })
  })
  vi.stubGlobal('fetch', answering)
  // Has to be read before Date is faked. The answering function above uses it only when a request
  // comes in, by which time it is set.
  const SERVICE_TIME = Date.now()
  vi.useFakeTimers({ toFake: ['Date'], now: SERVICE_TIME + 5 * 3_600_000 })
  const kept = new Map<string, string>()
  const secure = {
    get: async (name: string) => kept.get(name) ?? null,
    set: async (name: string, value: string) => void kept.set(name, value),
    remove: async (name: string) => void kept.delete(name),
  }
  const client = createBackendClient({ url: 'http://service', key: 'key', projectRef: 'test', secure })
  await client.auth.signInAnonymously()
  // Three reads with the first token: had the client thought it expired, a renewal would have
  // raised valid to 2.
  for (const _ of [1, 2, 3]) expect((await client.from('chats').select()).error).toBeNull()
  expect(valid).toBe(1)

  valid += 1 // its time was over, and this computer's clock didn't say so
  // All three are refused with the old token and must share one renewal. The two auth requests
  // counted are the sign-in and that renewal.
  const reads = Array.from({ length: 3 }, () => client.from('chats').select())
  expect((await Promise.all(reads)).map(({ error }) => error)).toEqual([null, null, null])
  expect(asked.filter((path) => path.startsWith('/auth/'))).toHaveLength(2)

  valid += 1
  // From here the renewal is refused with 400, so the read fails, the session is dropped and
  // listeners hear of it.
  isEnded = true
  const events: string[] = []
  client.auth.onAuthStateChange((event) => void events.push(event))
  expect((await client.from('chats').select()).error).not.toBeNull()
  expect((await client.auth.getSession()).data.session).toBeNull()
  expect(events).toContain('SIGNED_OUT')
  // Ends the client's background renewal before the real fetch and clock return.
  await client.auth.stopAutoRefresh()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('the session is read from its safe place once, and after a failure again', async () => {
  const session = { access_token: 'x.y.z', refresh_token: 'r', expires_at: 9_999_999_999, user: { id: 'me' } }
  // The first call rejects and later ones give the session, whose far-off end keeps the client
  // from renewing it.
  const get = vi.fn(async () => JSON.stringify(session)).mockRejectedValueOnce(new Error('busy'))
  const secure = { get, set: async () => {}, remove: async () => {} }
  const { auth } = createBackendClient({ url, key: 'key', projectRef: 'test', secure })
  const read = async () => (await auth.getSession().catch(() => null))?.data.session?.refresh_token
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  await read()
  told.mockRestore()
  for (let time = 0; time < 3; time += 1) expect(await read()).toBe('r')
  // Two calls in all: the rejected one, which isn't remembered, and the next, whose result serves
  // the remaining reads.
  expect(get).toHaveBeenCalledTimes(2)
})
