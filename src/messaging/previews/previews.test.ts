import { describe, expect, test, vi } from 'vitest'

import { growsWithText } from '../../lib/testing/growth.ts'
import { createLinkPreviews } from './index.ts'
import { createLinkPreviewCache } from './memory.ts'
import { checkedPreview } from './preview.ts'
import { firstPreviewUrl, publicPreviewUrl, videoProvider } from './urls.ts'

// An accepted address comes back in its normal form, without the fragment. Port 443 is refused
// when written out, though URL parsing would drop it, and `0x7f.1` because parsing turns it into
// 127.0.0.1.
test.each([
  ['https://talvek.org/a?b=1#c', 'https://talvek.org/a?b=1'],
  ['www.talvek.org', 'https://www.talvek.org/'],
  ['http://talvek.org', null],
  ['https://talvek.org:443/', null],
  ['https://talvek.org:8443/', null],
  ['https://a:b@talvek.org/', null],
  ['https://127.0.0.1/', null],
  ['https://0x7f.1/', null],
  ['https://[::1]/', null],
  ['https://printer.local/', null],
  ['https://talvek.org./', null],
  ['https://talvek/', null],
  ['https://talvek.org/a b', null],
])('%s may be asked for: %s', (text, url) => {
  expect(publicPreviewUrl(text)).toBe(url)
})

// Refused addresses are passed over, but not without end: after twelve of them the good one is no
// longer reached.
test.each([
  ['см. (https://talvek.org/a).', 'https://talvek.org/a'],
  ['http://talvek.org и https://talvek.org/b', 'https://talvek.org/b'],
  [`${'http://talvek.org '.repeat(12)} https://talvek.org/c`, null],
  ['просто слова', null],
])('%s → %s', (text, url) => expect(firstPreviewUrl(text)).toBe(url))

// Each row makes a text of any wanted size from one repeated piece, so that the search can be
// tried on growing input.
test.each([
  ['marks before the end', (length: number) => `www.${'!'.repeat(length)}a`],
  ['labels', (length: number) => `www.${'a.'.repeat(length)}`],
  ['addresses', (length: number) => 'https://a:'.repeat(length)],
])('no text can hold the window up: %s', (_, textOf) => {
  expect(growsWithText(firstPreviewUrl, textOf, 1000)).toBe(true)
})

// Identifiers are held to their length: eleven characters play and ten do not, six digits play and
// sixteen do not. The host counts as well, as the last row has a fitting path on a strange one.
test.each([
  ['https://youtu.be/abcdefghijk', 'https://www.youtube.com/embed/abcdefghijk?playsinline=1'],
  [
    'https://m.youtube.com/watch?v=abcdefghijk&t=3',
    'https://www.youtube.com/embed/abcdefghijk?playsinline=1',
  ],
  ['https://youtube.com/shorts/abcdefghijk/', 'https://www.youtube.com/embed/abcdefghijk?playsinline=1'],
  ['https://youtu.be/abcdefghij', undefined],
  ['https://vimeo.com/123456', 'https://player.vimeo.com/video/123456'],
  ['https://vimeo.com/1234567890123456', undefined],
  ['https://dai.ly/x12345', 'https://www.dailymotion.com/embed/video/x12345'],
  ['https://talvek.org/watch?v=abcdefghijk', undefined],
])('%s is played at %s', (url, embed) => expect(videoProvider(url)?.embed).toBe(embed))

test('a preview is for the address that was asked for, and turns no text around', () => {
  const url = 'https://talvek.org/a'
  const reply = {
    url,
    title: 'a\u202eb\n',
    description: '',
    siteName: 'x'.repeat(99),
    image: 'data:text/html;base64,AA',
  }
  // The direction mark and the line feed each become one space, and the missing `isVideo` becomes
  // false.
  expect(checkedPreview(reply, url)).toMatchObject({ title: 'a b ', image: null, isVideo: false })
  expect(checkedPreview(reply, url)?.siteName).toHaveLength(80)
  // One added slash makes it the reply to another question.
  expect(checkedPreview({ ...reply, url: `${url}/` }, url)).toBeNull()
})

test('once previews are switched off, nobody who still looks for one asks the service', async () => {
  const invoke = vi.fn(async () => ({ data: null }))
  // The id has to equal the owner given below; otherwise `ask` would stop by itself and the loop
  // would never end.
  const session = { user: { id: 'me' }, access_token: '' }
  // Epochs that never change, nothing removed and nothing stored: each look goes on towards the
  // service unless it is switched off.
  const cache = { roomEpoch: () => 0, mediaEpoch: 0, isRemoved: async () => false, media: async () => null }
  const previews = createLinkPreviews({
    client: { auth: { getSession: async () => ({ data: { session } }) }, functions: { invoke } } as never,
    caches: {
      getLocalCache: async () => cache,
      activeLocalCache: () => cache,
      observeMessageRemovals: () => {},
      observeMediaClears: () => {},
    } as never,
    fetch,
    now: Date.now,
  })
  const look = () => previews.getLinkPreview('https://talvek.org/a', 'me', { id: '1', conversationId: 'a' })
  let steps = 0
  // Each round lets the look run one step further before switching off: none in the first round,
  // one in the second, and so on, until the service has been asked.
  for (; !invoke.mock.calls.length; steps += 1) {
    const looking = look()
    // Each wait on a settled promise lets the microtasks already queued run, which moves the look
    // a little ahead.
    for (let step = 0; step < steps; step += 1) await Promise.resolve()
    const hadAsked = invoke.mock.calls.length
    previews.clearLinkPreviews()
    expect(await looking).toBeNull()
    // Where the request was already out, the count stays; where it was not, none may follow.
    expect(invoke).toHaveBeenCalledTimes(hadAsked)
  }
  expect(steps).toBeGreaterThan(5) // it was switched off at every moment before
})

describe('memory of previews', () => {
  const preview = (url: string) => ({
    url,
    title: '',
    description: '',
    siteName: '',
    isVideo: false,
    image: null,
  })
  function create() {
    // Holds the questions in the order they were started; a test settles each when it likes.
    const asked: { url: string; answer: (found: boolean) => void }[] = []
    let time = 0
    const cache = createLinkPreviewCache({
      fetch: (url) =>
        new Promise((resolve) =>
          asked.push({ url, answer: (found) => resolve(found ? preview(url) : null) }),
        ),
      now: () => time,
    })
    return { cache, asked, wait: (ms: number) => void (time += ms) }
  }

  test('asks two at a time, shares questions, and lets at most 24 wait', async () => {
    const { cache, asked } = create()
    // Two run and 24 wait, which fills the queue exactly.
    const answers = Array.from({ length: 26 }, (_, n) => cache.get(`${n}`, 'me'))
    // Shares the promise of the running question, so it takes no place.
    void cache.get('0', 'me')
    expect(asked.map(({ url }) => url)).toEqual(['0', '1'])
    expect(await cache.get('27', 'me')).toBeNull()
    asked[0].answer(true)
    expect(await answers[0]).toEqual(preview('0'))
    // The finished question made room, and the first one waiting was started.
    expect(asked).toHaveLength(3)
  })

  test('a failure is believed for half a minute, and nothing reaches the next person', async () => {
    const { cache, asked, wait } = create()
    const first = cache.get('a', 'me')
    asked[0].answer(false)
    expect(await first).toBeNull()
    expect(await cache.get('a', 'me')).toBeNull()
    expect(asked).toHaveLength(1)
    // The failure was remembered at 0 until 30,000. An entry must expire later than now to count,
    // so at exactly 30,000 it is asked again.
    wait(30_000)
    const second = cache.get('a', 'me')
    // Another person resets the memory while the second question is still out; its answer is a
    // find, yet comes back as null.
    const other = cache.get('b', 'you')
    asked[1].answer(true)
    expect(await second).toBeNull()
    asked[2].answer(true)
    expect(await other).toEqual(preview('b'))
  })
})
