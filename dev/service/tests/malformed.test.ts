/*
 * Sends broken requests with plain `fetch` to the database, account and function paths of one
 * service and checks that each is turned down with a client error. `send` does the request and
 * returns the path with the outcome, so a failed comparison names its case. At the end a free
 * handle shows that no refused sign-up has left an account.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import { connect, directChat, message, register } from './person.ts'

let service: Service
beforeAll(async () => {
  service = await startService()
})
afterAll(() => service.close())

const MB = 1 << 20
/**
 * A stream has no length known beforehand, so its size shows only while it is read. A limit that
 * trusts the `Content-Length` header alone would let it pass.
 */
const chunked = (text: string) =>
  new ReadableStream({
    start(controller) {
      controller.enqueue(new TextEncoder().encode(text))
      controller.close()
    },
  })

test('what is too large, holds a NUL or is no sign-up is refused as such, and leaves nothing behind', async () => {
  const anna = await register(service, 'anna')
  const boris = await register(service, 'boris')
  const chat = await directChat(anna, boris)
  const { session } = (await anna.client.auth.getSession()).data
  const Authorization = `Bearer ${session!.access_token}`
  // Without a body this is a GET. The answer must be JSON even for a refusal, or `json()` throws
  // and the test fails.
  const send = async (path: string, body?: string | ReadableStream) => {
    const headers = { apikey: service.publicKey, Authorization, 'Content-Type': 'application/json' }
    // Node's `fetch` demands `duplex: 'half'` for a body that is a stream; the type is widened to
    // allow the field.
    const request: RequestInit & { duplex: string } = {
      method: body ? 'POST' : 'GET',
      headers,
      body,
      duplex: 'half',
    }
    const answer = await fetch(`${service.url}${path}`, request)
    return [path, answer.status, typeof (await answer.json())]
  }
  const large = JSON.stringify({ data: { handle: 'x'.repeat(3 * MB) } })
  // Each path gets the same text twice, once with its length announced and once as a stream.
  for (const path of ['/rest/v1/messages', '/auth/v1/signup', '/functions/v1/send-push']) {
    expect(await send(path, large)).toEqual([path, 413, 'object'])
    expect(await send(path, chunked(large))).toEqual([path, 413, 'object'])
  }

  // `JSON.stringify` writes the NUL as an escape, so it comes back only when the service parses
  // the body. PostgreSQL cannot store it in a text.
  const nul = JSON.stringify(message(anna, chat, 'a\0b'))
  // The doubled backslashes leave the escape in the JSON itself. An entry without a body is a GET
  // with the NUL in its address.
  const bad: [path: string, body?: string][] = [
    ['/rest/v1/messages', nul],
    ['/rest/v1/profiles?select=id&handle=eq.a%00b'],
    ['/rest/v1/rpc/search_profiles', '{"handle_query":"an\\u0000na"}'],
    ['/functions/v1/media-access', '{"action":"download","paths":["a\\u0000b"]}'],
    ['/functions/v1/profile-password-login', '{"handle":"a\\u0000b","password":"a password"}'],
    ['/auth/v1/signup', '{"data":{"handle":"eve","display_name":"a\\u0000b"}}'],
    ['/auth/v1/verify', '{"token_hash":"a\\u0000b"}'],
    ['/auth/v1/signup', '[]'],
    ['/auth/v1/signup', '{}'],
    ['/auth/v1/signup', '{"data":"eve"}'],
    ['/auth/v1/signup', '{"data":{"handle":{"a":1}}}'],
  ]
  for (const [path, body] of bad) {
    const [, status] = await send(path, body)
    // 422 and 403 count as refusals too and are folded into 400; a 500 would still fail. Path and
    // body stand on both sides only to show which case broke.
    expect([path, body, status === 422 || status === 403 ? 400 : status]).toEqual([path, body, 400])
  }
  // Several of the sign-ups above asked for this handle or one like it, and this page has no
  // session of its own.
  const { data } = await connect(service).rpc('is_handle_available', { requested_handle: 'eve' })
  expect(data).toBe(true)
})
