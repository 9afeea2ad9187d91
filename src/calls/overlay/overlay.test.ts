/*
 * Checks the parts of the overlay that need no rendering: how a duration, a title and a status are
 * worded, and where the small panel may be dragged and comes to rest.
 */
import { expect, test } from 'vitest'

import { loadLanguage } from '../../i18n/index.ts'
import { i18n } from '../../i18n/index.ts'
import { noCall, type AudioCall, type CallStatusState } from '../types.ts'
import { panelBounds } from './panel/panelDrag.ts'
import { callStatus, callTitle, formatCallDuration } from './words.ts'

// Minutes aren't split into hours: 3725 seconds are 62 minutes and 5 seconds.
test.each([
  [7, '00:07'],
  [754, '12:34'],
  [3725, '62:05'],
])('%i seconds are shown as %s', (seconds, text) => expect(formatCallDuration(seconds)).toBe(text))

/**
 * Only what a test cares about is given; the rest comes from `noCall`, and the cast covers the
 * fields of the call left out.
 */
const state = (call: Partial<AudioCall>, more: Partial<CallStatusState> = {}): CallStatusState => ({
  ...noCall,
  call: { mediaKind: 'audio', isGroup: false, ...call } as AudioCall,
  ...more,
})

test('a call without names still has one, and a notice stands in place of everything else', async () => {
  await loadLanguage()
  expect(callTitle(state({}), i18n.t)).toBe('Talvek')
  expect(callTitle(state({ isGroup: true }), i18n.t)).toBe(i18n.t('call.groupCall'))
  const ringing = { phase: 'incoming' } as const
  expect(callStatus(state({ isGroup: true, mediaKind: 'video' }, ringing), i18n.t)).toBe(
    i18n.t('call.incomingGroupVideo'),
  )
  // The same ringing phase as above, but the error wins over it.
  expect(callStatus(state({}, { ...ringing, error: 'Нет ответа' }), i18n.t)).toBe('Нет ответа')
})

/**
 * Positions are offsets from the panel's place at the right, so left is negative. With 12 kept
 * free on both sides, 1240 - 306 - 24 leaves 910 to move. The middle is -455, which still goes
 * right; -456 goes left.
 */
const panel = { width: 306, top: 8 }
test.each([
  ['it stays inside the window', 'within', { x: 40, y: -9 }, { x: 0, y: 0 }],
  ['also at the foot', 'within', { x: -2000, y: 2000 }, { x: 12 - 922, y: 706 }],
  ['it rests at the left', 'rest', { x: -456, y: 100 }, { x: 12 - 922, y: 100 }],
  ['from the very middle at the right', 'rest', { x: -455, y: 100 }, { x: 0, y: 100 }],
] as const)('the small panel: %s', (_, verb, from, to) =>
  expect(panelBounds({ width: 1240, height: 800 }, panel)[verb](from)).toEqual(to),
)

// 320 - 296 - 24 is 0, so a pull of 50 to the left ends at 0.
test('a window as narrow as the panel leaves it no way to the side', () =>
  expect(panelBounds({ width: 320, height: 600 }, { width: 296, top: 8 }).within({ x: -50, y: 0 })).toEqual({
    x: 0,
    y: 0,
  }))
