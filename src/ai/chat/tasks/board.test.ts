/*
 * Feeds a task board with made-up replies and compares what its store then holds. Each test opens
 * a fresh board on a real run scope and view scope, so the order of revisions and the owner of the
 * view count as they do in an open room. Between replies a test may agree to a plan, answer a
 * question, close a task or turn to another room, and then apply further replies to see what stays
 * away.
 */
import { expect, test } from 'vitest'
import type { AiRunResult, BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { AiRoomRuns, getCachedBrainTaskSnapshots } from '../../brain/runs.ts'
import { AiRoomViewScope } from '../../brain/view.ts'
import { createTaskBoard } from './board.ts'

function open() {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  const view = new AiRoomViewScope()
  const token = view.select('room', 'anna')
  const board = createTaskBoard({ roomId: 'room', scope, view, token })
  const state = () => board.store.getState()
  return {
    board,
    scope,
    view,
    statuses: () => state().snapshots.map(({ runtime }) => `${runtime.taskId} ${runtime.status}`),
    asked: () => state().questions.map(({ question }) => question),
    reviewed: () => state().reviews.map(({ title }) => title),
  }
}

/**
 * Holds just enough for the board, hence the cast. Version '3' is what sends it through the check
 * of revisions.
 */
const snapshot = (revision: number, status: string, more: object = {}, taskId = 'task') =>
  ({
    agents: [],
    finalAnswer: '',
    runtime: { version: '3', taskId, revision, planVersion: 1, status },
    ...more,
  }) as unknown as BrainTaskSnapshot
const list = (...taskSnapshots: BrainTaskSnapshot[]): AiRunResult => ({
  agents: [],
  finalAnswer: '',
  taskSnapshots,
})
const plan = {
  plan: { summary: 'Письмо', steps: [] },
  review: { id: 'r', kind: 'plan', planVersion: 1, scopeHash: 'h' },
}
const question = (questionId: string) => ({
  taskId: 'task',
  questionId,
  version: 1,
  question: questionId,
  kind: 'single',
  options: [],
  taskRevision: 1,
})
/**
 * Needs at least one id: the first also becomes `inputRequest`, without which the board opens no
 * question.
 */
const asking = (...ids: string[]) => ({ inputRequest: question(ids[0]), inputRequests: ids.map(question) })

test('the newest word on a task holds, and is known when the room opens again', () => {
  const { board, statuses, scope } = open()
  board.apply(snapshot(5, 'running'))
  board.apply(snapshot(4, 'planning'))
  board.apply(list(snapshot(1, 'queued', {}, 'other'), snapshot(6, 'completed')))
  // Revision 4 came after 5 and was dropped. 'task' stays first although the list names 'other'
  // before it, because a known task is replaced in its place.
  expect(statuses()).toEqual(['task completed', 'other queued'])
  expect(getCachedBrainTaskSnapshots('room', scope)).toHaveLength(2)
})

test('a plan that was just agreed to comes back only with news', () => {
  const { board, reviewed } = open()
  board.apply(snapshot(2, 'waiting_approval', plan))
  expect(reviewed()).toEqual(['Письмо'])
  board.resolve('task')
  board.apply(snapshot(2, 'waiting_approval', plan))
  expect(reviewed()).toEqual([])
  // Revision 3 is news, which lifts the mark that `resolve` left.
  board.apply(snapshot(3, 'waiting_approval', plan))
  expect(reviewed()).toEqual(['Письмо'])
})

test('an answered question stays away, and so does a task that was closed from one', () => {
  const { board, asked, statuses } = open()
  board.apply(snapshot(2, 'waiting_input', asking('Кому?', 'Когда?')))
  board.consume(board.store.getState().questions[0])
  board.apply(snapshot(2, 'waiting_input', asking('Кому?', 'Когда?')))
  expect(asked()).toEqual(['Когда?'])
  board.close('task')
  board.apply(snapshot(3, 'running'))
  // Revision 3 never reached the list, so the status from revision 2 remains.
  expect([asked(), statuses()]).toEqual([[], ['task waiting_input']])
})

test('another room on the screen hears nothing of it', () => {
  const { board, view, statuses } = open()
  view.select('elsewhere', 'anna')
  board.apply(snapshot(2, 'running'))
  expect(statuses()).toEqual([])
})
