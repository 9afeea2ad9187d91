/*
 * Pins down the limits of the three edits a person can make to a running task: its budget, its
 * goal and its pictures. The two commands get the shown and the latest runtime as plain objects,
 * and the pictures come through fake ports, so nothing here touches the service or a file.
 */
import { expect, test } from 'vitest'
import type { BrainRuntime } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { parseTaskBudget, prepareTaskImageChanges, taskAmendmentCommand, taskBudgetCommand } from './edits.ts'

// The minimum is 2, so "1,9" is well formed and still refused.
test.each([
  ['12,5', 12.5],
  ['12.5', 12.5],
  ['99999999,999999', 99999999.999999],
  ['12.1234567', null],
  ['1.2.3', null],
  [',5', null],
  ['5,', null],
  ['1 000', null],
  ['-3', null],
  ['0', null],
  ['100000000', null],
  ['1,9', null],
])('a budget of "%s"', (text, value) => expect(parseTaskBudget(text, 2)).toBe(value))

const runtime: BrainRuntime = {
  version: '3',
  taskId: 'task',
  revision: 5,
  planVersion: 2,
  status: 'uncertain',
  budgetEur: 1,
  usage: { estimatedCostEur: 0.5 },
}

test('a goal is changed only for the plan that the card shows, and a budget only while it matters', () => {
  // The revision moved from 5 to 6 and the plan stayed at 2: the command goes out with the newer
  // revision.
  expect(taskAmendmentCommand(' Новая цель ', runtime, { ...runtime, revision: 6 })).toEqual({
    ok: true,
    taskId: 'task',
    expectedRevision: 6,
    planVersion: 2,
    prompt: 'Новая цель',
  })
  expect(taskAmendmentCommand('x', runtime, { ...runtime, planVersion: 3 })).toEqual({
    ok: false,
    reason: 'changed',
  })
  expect(taskAmendmentCommand('  ', runtime, runtime)).toEqual({ ok: false, reason: 'text' })
  // 3 is above the 0.5 spent, but the status "uncertain" refuses a budget before the amount is
  // looked at.
  expect(taskBudgetCommand('3', runtime, runtime)).toEqual({ ok: false, reason: 'changed' })
})

test.each<[string, number[], string, boolean]>([
  ['three of 4 MiB', [4, 4, 4], 'image/png', true],
  ['four of 5 MiB', [5, 5, 5, 5], 'image/png', false],
  ['a moving picture', [1], 'image/gif', false],
  ['none', [], 'image/png', false],
  ['one that is nearly empty', [0.00001], 'image/png', false],
])('other pictures: %s', async (_, megabytes, mime, isTaken) => {
  const changes = prepareTaskImageChanges(
    megabytes.map((size) => ({ uri: String(size) })),
    {
      current: () => true,
      // The uri carries the size in MiB. 0.00001 becomes 10 bytes, then 13 characters, which count
      // as 9 bytes and fall below the minimum of 16.
      read: async (uri) => 'A'.repeat((Math.floor(Number(uri) * 1024 ** 2) * 4) / 3),
      id: () => crypto.randomUUID(),
      mime: () => mime,
    },
  )
  if (isTaken) expect(await changes).toHaveLength(megabytes.length)
  else await expect(changes).rejects.toThrow('brain_invalid_task_images')
})
