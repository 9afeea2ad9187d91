/*
 * Plays short lists of SQL steps against the database, as a named person or as the server, and
 * compares what the last step yields with an expected value. Its subject is the life of AI tasks:
 * waiting, being cancelled, begun by a schedule, answered in the chat and finally forgotten. Small
 * builders return SQL text or ready steps, and the tables string them together, so order matters:
 * a step finds the rows as the earlier ones left them. A refusal is expected as a resolved text,
 * like any other value; only the second posting of an answer is expected to reject.
 */
import { expect, test } from 'vitest'
import { type Case, openStage, type Step } from '../stage.ts'
import { ai, group, id, people, type Person, saying } from '../world.ts'

const { play } = openStage()
/**
 * The first column only fills the %s of the test's title. A step that rejects fails the case,
 * because the promise has to resolve.
 */
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)
const server = (sql: string): Step => ['server', sql]

/**
 * The defaults fit the question that is open at the start, so a case names only what it gets
 * wrong. The command tells a repeat from a new attempt: id(1) sent twice gets the same reply
 * twice, while id(2) after id(1) is told that the question is closed.
 */
const cancel = (question = 'q', version = 2, command = 1) =>
  `select cancel_ai_room_question_task('${group}', '${ai.task}', '${question}', ${version}, '${id(command)}')`
const cancelled = { taskId: ai.task, status: 'cancelled' }
const status = server(`select status from private.ai_tasks where id = '${ai.task}'`)
/**
 * The path takes the counts of the first room in the reply. Where the path leads nowhere, #> gives
 * null instead of an error, and null is what the stranger's row expects; a member for whom nothing
 * waits gets an empty object.
 */
const activity = (rooms = group) => `select brain_room_activity('{${rooms}}') #> '{rooms,0,counts}' as counts`
// a task of Vera's, begun by the schedule of the room
const scheduled = server(`insert into private.ai_tasks (id, conversation_id, owner_id, request_key, run_id)
  select '${id(71)}', '${group}', '${people.vera}', 'run', id from ai_room_workflow_runs`)

// The scheduled task starts out queued, so the first claim takes it and the second finds 0. The
// two rows about runs never write to ai_room_workflow_runs themselves: the run has to follow its
// task inside the database. A hundred and one rooms is one above the limit.
test.each<Case>([
  ['each sees what waits for them', [['vera', activity()]], { waiting_input: 1 }],
  ['and nothing of others', [['boris', activity()]], {}],
  ['but for schedules, which managers steer', [scheduled, ['boris', activity()]], { queued: 1 }],
  ['a stranger', [['dina', activity()]], null],
  [
    'a hundred and one rooms',
    [['vera', `select brain_room_activity(array_fill('${group}'::uuid, '{101}'))`]],
    'За один раз можно спросить не больше чем о ста комнатах.',
  ],

  ['a question closed ends its task', [['vera', cancel()], status], 'cancelled'],
  [
    'a repeat hears the same',
    [
      ['vera', cancel()],
      ['vera', cancel()],
    ],
    cancelled,
  ],
  ['a question that has changed', [['vera', cancel('q', 1)]], 'Вопрос уже закрыт.'],
  [
    'a task that is over',
    [
      ['vera', cancel()],
      ['vera', cancel('q', 2, 2)],
    ],
    'Вопрос уже закрыт.',
  ],
  ['somebody else’s', [['anna', cancel()]], 'Остановить можно только свою задачу.'],
  ['a stranger’s word', [['dina', cancel()]], 'Чат не найден'],

  [
    'nobody works on one task twice',
    [
      scheduled,
      server('select count(*) from private.claim_ai_task()'),
      server('select count(*) from private.claim_ai_task()'),
    ],
    0,
  ],
  [
    'the run goes along with its task',
    [
      scheduled,
      server('select count(*) from private.claim_ai_task()'),
      ['anna', `select array[status, current_step_key] from ai_room_workflow_runs`],
    ],
    ['running', 'executing'],
  ],
  [
    'a run counts once its task is done',
    [
      scheduled,
      server(`update private.ai_tasks set status = 'completed' where run_id is not null`),
      ['anna', `select jsonb_build_array(status, safe_result) from ai_room_workflow_runs`],
    ],
    ['completed', { processedItemCount: 1 }],
  ],
  [
    'a task that is over keeps no words',
    [
      server(`update private.ai_tasks set log = 'sealed', due_at = now()`),
      server(`update private.ai_tasks set status = 'completed'`),
      server(`select num_nonnulls(log, due_at, lease) from private.ai_tasks`),
    ],
    0,
  ],
])('tasks: %s', run)

/**
 * Puts the next run into the past by the given interval. The daily time in UTC gives the schedule
 * a following date to move on to, which begun then checks.
 */
const due = (ago: string) =>
  server(`update ai_room_workflows set run_as = '${people.vera}', next_run_at = now() - interval '${ago}',
    trigger_definition = '{"type": "schedule", "timezone": "UTC", "times": ["12:00"]}'`)
const start = server('select private.start_due_runs()')
/**
 * Counts the tasks that belong to a run, which leaves out the one waiting from the start, and
 * tells whether the schedule has moved on. The inner select stands as a single value, so it fails
 * if there is more than one workflow.
 */
const begun =
  server(`select jsonb_build_array((select count(*) from private.ai_tasks where run_id is not null),
  (select next_run_at > now() from ai_room_workflows))`)
// The second due makes the schedule ripe again while its first run is still open: the count stays
// 1, yet the next time moves on. A run two hours late is skipped in the same way, with 0 tasks.
// When the person goes, by removal or by deletion, the count covers all open tasks, so 0 also
// means that the question waiting from the start is no longer open.
test.each<Case>([
  ['a run begins in time', [due('1 minute'), start, begun], [1, true]],
  ['not two at once', [due('1 minute'), start, due('1 minute'), start, begun], [1, true]],
  ['one that was missed by hours is left out', [due('2 hours'), start, begun], [0, true]],
  ...[
    `select remove_group_member('${group}', '${people.vera}')`,
    `delete from auth.users where id = '${people.vera}'`,
  ].map((end): Case => [
    'nobody’s schedule outlives them',
    [
      due('1 minute'),
      end.startsWith('delete') ? server(end) : ['anna', end],
      start,
      server(`select jsonb_build_array((select count(*) from private.ai_tasks where not private.is_over(status)),
        next_run_at, trigger_definition -> 'enabled') from ai_room_workflows`),
    ],
    [0, null, false],
  ]),
])('schedules: %s', run)

/**
 * Turns the plain insert of a message into one that names its task: the column list gets one more
 * name and the closing 'a') one more value. Both patterns must match the text from saying; if only
 * one did, columns and values would no longer agree in number.
 */
const answer = (message: string, source = ai.task, by: Person = 'vera') =>
  saying(message, group, by)
    .replace('aad)', 'aad, source_ai_brain_task_id)')
    .replace(/'a'\)$/, `'a', '${source}')`)
const delivery = `select brain_text_delivery_state('${group}', '${ai.task}')`
/**
 * Without a condition this completes every task there is, so a scheduled one has to be inserted
 * before it.
 */
const over = server(`update private.ai_tasks set status = 'completed'`)
// That an answer was delivered outlasts the message: after deletion only messageId turns null.
// Boris, whose view begins an hour from now, likewise learns that there was an answer but not
// which message it is.
test.each<Case>([
  ['an answer waits', [over, ['anna', delivery]], { enabled: true, delivered: false, messageId: null }],
  [
    'until somebody’s page has posted it',
    [over, ['vera', answer(id(72))], ['anna', delivery]],
    { enabled: true, delivered: true, messageId: id(72) },
  ],
  [
    'deleted, it doesn’t come back',
    [
      over,
      ['vera', answer(id(72))],
      ['vera', `delete from messages where id = '${id(72)}'`],
      ['anna', delivery],
    ],
    { enabled: true, delivered: true, messageId: null },
  ],
  [
    'nobody is shown a message from before they came',
    [
      over,
      ['vera', answer(id(72))],
      server(
        `update conversation_members set sees_since = now() + interval '1 hour' where user_id = '${people.boris}'`,
      ),
      ['boris', delivery],
    ],
    { enabled: true, delivered: true, messageId: null },
  ],
  ['a stranger', [['dina', delivery]], 'Чат не найден'],
])('answers: %s', run)

const notYours = 'Этот результат ещё не готов или принадлежит другому участнику.'
// The first two rows each break one condition, a foreign task that is over and an own one that is
// not, and get the same text. For the task of a run the owner doesn't matter: it is Vera's, and
// Boris may post it.
test.each<Case>([
  ['somebody else’s task', [over, ['boris', answer(id(72), ai.task, 'boris')]], notYours],
  ['a task that still works', [['vera', answer(id(72))]], notYours],
  [
    'a run of the room',
    [
      scheduled,
      over,
      ['boris', answer(id(72), id(71), 'boris')],
      ['anna', `select brain_text_delivery_state('${group}', '${id(71)}') -> 'delivered' as delivered`],
    ],
    true,
  ],
])('whose page answers for %s', run)

test('an answer is posted once, also after it was deleted', async () => {
  // The second message has an id of its own, so it is the task that collides, not the message.
  const twice = play(
    over,
    ['vera', answer(id(72))],
    ['vera', `delete from messages where id = '${id(72)}'`],
    ['vera', answer(id(73))],
  )
  // 23505 is the code of PostgreSQL for a violated unique constraint.
  await expect(twice).rejects.toThrow(/23505/)
})

/**
 * Tasks, memory scopes and events, counted over whole tables. The untouched start is [1, 1, 1];
 * completing the task adds an event, and events stay when the task goes, hence [0, 1, 2].
 */
const left = server(`select jsonb_build_array((select count(*) from private.ai_tasks),
  (select count(*) from ai_agent_memory_scopes), (select count(*) from ai_brain_task_events))`)
/**
 * Reads from the task's own row, so it needs the task to be there still. The third number counts
 * which of card, log and an operation's result are left; max gives null when there is no
 * operation.
 */
const words = server(`select jsonb_build_array((select count(*) from ai_agent_memory_scopes),
  (select count(*) from private.ai_files),
  num_nonnulls(card, log, (select max(result) from private.ai_operations)), status) from private.ai_tasks`)
/**
 * Setting the last cleaning infinitely far back makes the next one due at once, so a case can
 * clean twice in a row.
 */
const clean = server(`update private.chores set last_cleaning = '-infinity'; select private.housekeeping()`)
// User triggers are off while updated_at is set back, so that none of them can overwrite it. A new
// retention counts from the moment it was set: cleaning right away leaves [1, 1, 1], and only with
// that moment 6 minutes back, against 5 kept, does the memory go. A waiting task created an hour
// ago then fails and loses its words; one of 4 minutes keeps card and log, hence 2. Of the two
// files only 'a' is swept, because 'b' still has its row.
test.each<Case>([
  ['a cleared history', [['anna', `select clear_conversation_history('${group}')`], left], [0, 0, 1]],
  ['nothing else yet', [clean, left], [1, 1, 1]],
  [
    'an answered task, after a month',
    [
      over,
      server(`alter table private.ai_tasks disable trigger user;
      update private.ai_tasks set updated_at = now() - interval '31 days'`),
      clean,
      left,
    ],
    [0, 1, 2],
  ],
  [
    'or after the time that the chat keeps',
    [
      server(`update conversations set retention_minutes = 5`),
      over,
      server(`alter table private.ai_tasks disable trigger user;
        update private.ai_tasks set updated_at = now() - interval '6 minutes'`),
      clean,
      left,
    ],
    [0, 1, 2],
  ],
  [
    'what was remembered, not before the messages of that time',
    [['anna', `select set_conversation_retention('${group}', 5)`], clean, left],
    [1, 1, 1],
  ],
  [
    'what was remembered, with the messages of that time, and every word of a task that waits',
    [
      server(`update private.ai_tasks set card = 'x', log = 'x', created_at = now() - interval '1 hour';
        insert into private.ai_operations (task_id, call_id, plan_version, tool_key, operation, result)
          values ('${ai.task}', '1', 1, 'web.read', 'read', 'x');
        insert into private.ai_files (task_id, id, path, role, kind, mime_type, byte_length)
          values ('${ai.task}', '1', 'a', 'input', 'image', 'image/png', 9)`),
      ['anna', `select set_conversation_retention('${group}', 5)`],
      clean,
      words,
      server(`update conversations set retention_changed_at = now() - interval '6 minutes'`),
      clean,
      words,
    ],
    [0, 0, 0, 'failed'],
  ],
  [
    'not a task whose message is still there',
    [
      ['anna', `select set_conversation_retention('${group}', 5)`],
      server(`update conversations set retention_changed_at = now() - interval '6 minutes';
        update private.ai_tasks set card = 'x', log = 'x', created_at = now() - interval '4 minutes'`),
      clean,
      words,
    ],
    [0, 0, 2, 'waiting_input'],
  ],
  [
    'its files, once it is gone',
    [
      server(`insert into private.ai_files (task_id, id, path, role, kind, mime_type, byte_length, stored)
        values ('${ai.task}', '1', 'a', 'input', 'image', 'image/png', 9, true),
          ('${ai.task}', '2', 'b', 'result', 'image', 'image/png', 9, true)`),
      server(`delete from private.ai_files where id = '1'`),
      server('select array(select private.sweep_media()) as paths'),
    ],
    ['a'],
  ],
])('forgotten: %s', run)
