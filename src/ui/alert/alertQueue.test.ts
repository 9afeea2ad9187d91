/*
 * Checks the queue's order, which alerts Escape may leave, and the tone read from an alert's
 * options, buttons and words. The functions are pure, so plain objects go in and nothing is
 * rendered.
 */
import { describe, expect, test } from 'vitest'
import { enqueueAlert, isDismissible, type QueuedAlert } from './alertQueue.ts'
import { alertTone } from './alertTone.ts'

/**
 * The title defaults to the key, so the expected lists can name alerts by key.
 */
const keyed = (queueKey: string, title = queueKey): QueuedAlert => ({ title, options: { queueKey } })

describe('what is on screen after several alerts', () => {
  test.each([
    ['the newest of those without a key', [{ title: 'a' }, { title: 'b' }], ['b']],
    [
      'one without a key before those that wait',
      [keyed('a'), keyed('b'), { title: 'now' }],
      ['now', 'a', 'b'],
    ],
    ['a later one in the place of its namesake', [keyed('a'), keyed('b'), keyed('a', 'new')], ['new', 'b']],
  ])('%s', (_, alerts: QueuedAlert[], titles) => {
    // Feeds the alerts in one by one from an empty queue: a, b, then the keyless "now" gives now,
    // a, b.
    const queue = alerts.reduce(enqueueAlert, [])
    expect(queue.map((alert) => alert.title)).toEqual(titles)
  })
})

test.each<[string, QueuedAlert, boolean]>([
  ['a mere notice', { title: '' }, true],
  ['a question that can be refused', { title: '', buttons: [{ style: 'cancel' }, {}] }, true],
  ['a question that needs an answer', { title: '', buttons: [{ style: 'destructive' }] }, false],
  ['an answer that the caller insists on', { title: '', options: { dismissible: false } }, false],
])('Escape and %s', (_, alert, leaves) => expect(isDismissible(alert)).toBe(leaves))

// The first title holds signs of both danger and success, and success is looked up first. The
// second shows that a destructive button outweighs the words, the fifth that an explicit tone
// outweighs them too.
test.each<[QueuedAlert, string]>([
  [{ title: 'Не удалось: группа не создана' }, 'success'],
  [{ title: 'Чат создан', buttons: [{ style: 'destructive' }] }, 'danger'],
  [{ title: 'Профиль', message: 'Сервер пока НЕДОСТУПЕН' }, 'warning'],
  [{ title: 'Ошибка сети' }, 'danger'],
  [{ title: 'Ошибка сети', options: { tone: 'info' } }, 'info'],
  [{ title: 'Добрый день' }, 'info'],
])('tone of %o', (alert, tone) => expect(alertTone(alert)).toBe(tone))
