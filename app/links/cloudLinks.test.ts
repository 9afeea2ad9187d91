/*
 * Holds `cloudRoute` to a table of links: the first seven name a page, the others must give null.
 */
import { expect, test } from 'vitest'
import { cloudRoute } from './cloudLinks.ts'

const invite = '0f8fad5b-d9cb-469f-a165-70867728950e'

// `news` fails because a name needs at least five characters. The bare `?` fails because it stays
// in `href` even with an empty query. `TALVEK.example` passes, since `URL` lowercases the host.
test.each([
  ['talvek://bots', '/bots'],
  ['talvek:/b/weather', '/b/weather'],
  ['talvek:///channels/new', '/channels/new'],
  ['talvek://c/news_room', '/c/news_room'],
  [`talvek://j/${invite}`, `/j/${invite}`],
  ['https://talvek.example/c/news_room', '/c/news_room'],
  ['https://TALVEK.example/bots', '/bots'],
  ['talvek://c/news', null],
  ['talvek://c/News_room', null],
  ['talvek://c/news_room/', null],
  ['talvek://c/news_room?from=mail', null],
  ['talvek://c/news_room?', null],
  ['talvek://c/news_room#top', null],
  ['talvek://c/..%2Fcloud', null],
  ['talvek://me@bots', null],
  ['talvek://cloud/123', null],
  ['http://talvek.example/bots', null],
  ['https://talvek.example:8443/bots', null],
  ['https://talvek.example.org/bots', null],
  ['--inspect', null],
])('%s opens %s', (link, route) => {
  expect(cloudRoute(link, 'talvek.example')).toBe(route)
})
