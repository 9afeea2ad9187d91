/*
 * Feeds the readers of foreign payloads good, malformed and oversized input, and checks that they
 * either return or throw an error in Russian.
 */
import { expect, test } from 'vitest'

import { readCandidate, readDescription } from './payloads.ts'

/**
 * Splitting gives one piece more than there are matches: 2 parts and 20 ways make 3 and 21, within
 * 9 and 101, while 100 parts make 101 and 300 ways make 301.
 */
const sdp = (parts: number, ways = 0) =>
  `v=0\r\n${'m=audio 9 UDP/TLS/RTP/SAVPF 111\r\n'.repeat(parts)}${'a=candidate:1 1 udp 1 10.0.0.1 9 typ host\r\n'.repeat(ways)}`

test.each<[what: string, read: () => unknown, isRead: boolean]>([
  ['sound and pictures', () => readDescription({ type: 'offer', sdp: sdp(2, 20) }), true],
  ['hundreds of parts', () => readDescription({ type: 'offer', sdp: sdp(100) }), false],
  ['hundreds of ways', () => readDescription({ type: 'answer', sdp: sdp(2, 300) }), false],
  ['no description', () => readDescription({ type: 'offer', sdp: null }), false],
  ['nothing', () => readDescription(null), false],
  ['a way', () => readCandidate({ candidate: '', sdpMid: '0' }), true],
  ['a way that is none', () => readCandidate({ candidate: {} }), false],
])('from another computer comes %s', (_, read, isRead) => {
  if (isRead) expect(read).not.toThrow()
  else expect(read).toThrow(/^Некорректн/)
})
