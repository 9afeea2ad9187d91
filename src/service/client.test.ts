import { createServer } from 'node:http'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { fetchWithAuthDeadline } from './authDeadline.ts'
import { createBackendClient } from './client.ts'
import { withRequestDeadline } from './deadlines.ts'

const answers: Record<string, [status: number, body: string]> = {
  '/functions/v1/refuses': [409, '{"error":"Имя уже занято"}'],
  '/functions/v1/cloud': [400, '{"ok":false,"error":{"code":"LIMIT","message":"Слишком часто"}}'],
  '/functions/v1/breaks': [502, '<html>Bad gateway</html>'],
  '/auth/v1/logout': [204, ''],
}
const asked: string[] = []
const server = createServer((request, response) => {
  asked.push(request.url!)
  const answer = answers[request.url!]
  if (!answer) return // never answers
  response.writeHead(answer[0], { 'content-type': 'application/json' }).end(answer[1])
})
let url = ''

beforeAll(async () => {
  await new Promise<void>((done) => void server.listen(0, '127.0.0.1', done))
  const address = server.address()
  if (address && typeof address === 'object') url = `http://127.0.0.1:${address.port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

test('a failed function says what went wrong, in the words of its answer', async () => {
  const nothing = { get: async () => null, set: async () => {}, remove: async () => {} }
  const client = createBackendClient({ url, key: 'key', projectRef: 'test', secure: nothing })
  const messageOf = async (name: string) => {
    const { error } = await client.functions.invoke(name)
    return [error.message, await error.context.text()]
  }

  expect(await messageOf('refuses')).toEqual(['Имя уже занято', answers['/functions/v1/refuses'][1]])
  expect((await messageOf('cloud'))[0]).toBe('Слишком часто')
  expect((await messageOf('breaks'))[0]).toMatch(/non-2xx/)
})

test('a request that takes too long fails, and is ended on the wire', async () => {
  let signal: AbortSignal | undefined
  const waiting = withRequestDeadline((given) => fetch(`${url}/slow`, { signal: (signal = given) }), 50)
  await expect(waiting).rejects.toThrow('request_timeout')
  expect(signal?.aborted).toBe(true)
})

test('sign-in requests: ended by their caller or by the deadline, others run on', async () => {
  expect((await fetchWithAuthDeadline(`${url}/auth/v1/logout`)).status).toBe(204)

  const ended = fetchWithAuthDeadline(`${url}/auth/v1/never`, { signal: AbortSignal.abort() })
  await expect(ended).rejects.toThrow()
  expect(asked).not.toContain('/auth/v1/never')

  const leaving = new AbortController()
  const left = fetchWithAuthDeadline(`${url}/auth/v1/token`, { signal: leaving.signal })
  leaving.abort()
  await expect(left).rejects.toThrow(/abort/i)

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const late = fetchWithAuthDeadline(`${url}/auth/v1/user`).catch((error: Error) => error.message)
  vi.advanceTimersByTime(30_000)
  vi.useRealTimers()
  expect(await late).toBe('request_timeout')
})
