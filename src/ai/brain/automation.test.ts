/*
 * Checks the status text that automationStatus makes for a room from its workflow and its runs.
 * Small builders make a workflow and runs with just the needed fields; the tests then compare the
 * lines of the text, or whether attention is needed.
 */
import { expect, test } from 'vitest'
import type { RoomWorkflowRun } from '../data/records/index.ts'
import { automationStatus } from './automation.ts'

/**
 * The blanks around the title are there to be trimmed: the texts below expect "Report".
 */
const workflow = (trigger: object) => ({
  id: 'w',
  title: ' Report ',
  trigger_definition: { ...trigger },
  activated_at: '2026-12-01T09:00:00Z',
  created_at: '2026-12-01T08:00:00Z',
})
/**
 * The number among the times is no valid entry and must be missing from the schedule that is
 * shown.
 */
const daily = workflow({
  enabled: true,
  type: 'schedule',
  times: ['09:00', 7, '18:30'],
  timezone: 'Europe/Moscow',
})
/**
 * The status doubles as the run's id, and a run belongs to the workflow above unless told
 * otherwise.
 */
const run = (status: string, result: object = {}, workflowId = 'w') =>
  ({ id: status, workflow_id: workflowId, status, safe_result: result, created_at: '' }) as RoomWorkflowRun
/**
 * Gives undefined when there is no status at all, which the last rows of the table below rely on.
 */
const textOf = (runs: RoomWorkflowRun[], active: ReturnType<typeof workflow> | undefined) =>
  automationStatus({ roomId: 'room', locale: 'en', runs, workflow: active })?.plaintext.split('\n')

test('a room that works by itself says when, and what has come of it in a day', () => {
  // Counts may come in odd forms: the text '2' counts as 2 and -4 as 0. The second run has the
  // same figures but belongs to another workflow, so the totals stay at 2 and 1 instead of
  // doubling.
  const done = { processedItemCount: '2', publishedItemCount: 1, ignoredItemCount: -4 }
  expect(textOf([run('completed', done), run('completed', done, 'older')], daily)).toEqual([
    'Report: is enabled.',
    'Published — 1. Schedule: 09:00, 18:30 · Europe/Moscow.',
    'Last 24 hours: successfully processed — 2; waiting for a reply or clarification — 0; safely stopped — 0; ignored by the workflow conditions — 0.',
  ])
})

// Compares just the first line. The running run comes before a completed one and decides the text;
// a disabled workflow gives no status even though it has a run.
test.each<[string, RoomWorkflowRun[], ReturnType<typeof workflow> | undefined, string | undefined]>([
  ['works', [run('running'), run('completed')], daily, 'Report: is running · preparing the plan'],
  ['asks', [run('waiting')], daily, 'Your reply is needed · Report'],
  ['was stopped', [run('failed')], daily, 'Run stopped · Report'],
  ['is off', [run('completed')], workflow({ enabled: false, type: 'schedule' }), undefined],
  ['has none', [], undefined, undefined],
])('one that %s', (_, runs, active, first) => expect(textOf(runs, active)?.[0]).toBe(first))

test.each([
  ['completed', false],
  ['waiting', true],
  ['failed', true],
])('after a run that is %s, attention is needed: %s', (status, needsAttention) =>
  expect(
    automationStatus({ roomId: 'room', locale: 'en', runs: [run(status)], workflow: daily }),
  ).toMatchObject({ needsAttention }),
)
