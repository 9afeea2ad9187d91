/*
 * Plays steps against the database to check audio and video calls: ringing, answering, hanging up
 * and running out, then what each person finds in the history of one chat and in the list over all
 * chats. Cases begin with a group call that is already ringing, and answer, end and beat are bound
 * to that one call; quiet removes it where a case needs nobody to be busy. Nobody waits for time
 * to pass: later sets the stored times back, and housekeeping then does what has fallen due. The
 * value of the last step is what gets compared.
 */
import { expect, test } from 'vitest'
import { type Case, ended, openStage, type Step } from './stage.ts'
import { call, direct, group, id, people } from './world.ts'

const { play } = openStage()
/**
 * These are ids to be put into SQL; the quoted names at the head of a step say who plays it.
 */
const { anna, boris, vera } = people
/**
 * Earlier steps only prepare, so their replies are not looked at. A refusal is a resolved value
 * too, which is why its text can stand where other rows have a status.
 */
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)

// The group is being rung already: Anna called, Boris and Vera hear it.
const quiet: Step = ['server', 'delete from audio_calls']
/**
 * Only the status is taken from the reply, since ids and times differ from run to run. The chat
 * decides who is rung: the direct one rings one person, the group all its other members.
 */
const start = (chat: string) => `select start_audio_call('${chat}') ->> 'status'`
const answer = (accept: boolean) => `select answer_audio_call('${call}', ${accept}) ->> 'status'`
/**
 * For somebody who is not in the call this yields null, not an error.
 */
const end = `select end_audio_call('${call}') ->> 'status'`
/**
 * Has to come after later in a case, since it is the fresh sign of life that housekeeping looks
 * for.
 */
const beat = `select heartbeat_audio_call('${call}')`
/**
 * Makes a call look older than it is: after later(61) one that has just begun to ring has been
 * ringing for 61 seconds, past its minute. A call that nobody answered keeps answered_at null,
 * because null minus an interval is null.
 */
const later = (seconds: number): Step => [
  'server',
  `update audio_calls set created_at = created_at - interval '${seconds} s', answered_at = answered_at - interval '${seconds} s';
   update audio_call_participants set joined_at = joined_at - interval '${seconds} s'`,
]
/**
 * Ends calls that have rung too long or fallen silent, and drops old signals. Cases about those
 * limits run it before they read the result.
 */
const housekeeping: Step = ['server', 'select private.housekeeping()']
/**
 * One string in the order of the handles, so the comparison doesn't depend on the order in which
 * rows come back.
 */
const rows: Step = [
  'server',
  `select string_agg(handle || ':' || status, ' ' order by handle) from audio_call_participants join profiles on id = user_id`,
]
/**
 * Has no condition, so it suits cases in which there is a single call.
 */
const status: Step = ['server', 'select status from audio_calls']
/**
 * Pads n to twelve digits, so 1 becomes an id ending in 000000000001 under b000, apart from the
 * ids that id() makes. The second insert finds the people in profiles, which therefore have to
 * exist as soon as the users do. The group has three members of its own: 5 more make the eight
 * that may call, 6 make nine.
 */
const members = (count: number): Step => [
  'server',
  `insert into auth.users (id, raw_user_meta_data) select ('00000000-0000-4000-b000-' || lpad(n::text, 12, '0'))::uuid,
     jsonb_build_object('handle', 'person_' || n) from generate_series(1, ${count}) n;
   insert into conversation_members (conversation_id, user_id) select '${group}', id from profiles where handle like 'person%'`,
]

// The first row takes away id and times, which differ in each run. Boris is rung by the group call
// and therefore busy, while Anna's own older call simply gives way to her new one. The eleventh
// start in a row is refused. A refusal after 45 seconds comes too late and counts as missed,
// though the minute isn't over. After 91 seconds both talkers need a heartbeat: with Anna's alone
// the call ends. Of 600 signals the newest 500 stay, and with two from others that makes 502, the
// highest still being 600.
test.each<Case>([
  [
    'a direct one rings',
    [quiet, ['anna', `select start_video_call('${direct}') - 'id' - 'created_at' - 'last_heartbeat_at'`]],
    {
      conversation_id: direct,
      caller_id: anna,
      callee_id: boris,
      media_kind: 'video',
      status: 'ringing',
      answered_at: null,
      ended_at: null,
    },
  ],
  [
    'it is found again after a reload',
    [quiet, ['anna', start(direct)], ['boris', `select get_open_audio_call() ->> 'caller_id'`]],
    anna,
  ],
  ['nothing open is null, not an empty row', [['dina', 'select get_open_audio_call()']], null],
  [
    'who is being rung is busy',
    [
      ['boris', start(direct)],
      ['anna', start(direct)],
    ],
    'USER_BUSY',
  ],
  [
    'an older own call ends',
    [
      ['anna', start(group)],
      ['server', `select status from audio_calls where id = '${call}'`],
    ],
    'ended',
  ],
  ['eight people at most', [quiet, members(6), ['anna', start(group)]], 'GROUP_CALL_TOO_LARGE'],
  ['eight may', [quiet, members(5), ['anna', start(group)]], 'ringing'],
  [
    'nobody is free',
    [
      ['vera', answer(true)],
      ['boris', start(group)],
    ],
    'NO_AVAILABLE_PARTICIPANTS',
  ],
  [
    'who rings without end has to wait',
    [quiet, ...Array.from({ length: 11 }, (): Step => ['anna', start(direct)])],
    'Слишком много звонков подряд. Попробуйте через минуту.',
  ],
  [
    'who was removed from the chat sees their own place in it, and nobody else’s',
    [
      ['vera', answer(true)],
      ['anna', `select remove_group_member('${group}', '${vera}')`],
      ['vera', 'select user_id from audio_call_participants'],
    ],
    vera,
  ],
  ['strangers ring nobody', [['dina', start(direct)]], 'Чат не найден'],
  ['answering begins the talk', [['boris', answer(true)]], 'active'],
  [
    'only once',
    [
      ['boris', answer(true)],
      ['boris', answer(true)],
    ],
    'Звонок принят на другом устройстве',
  ],
  ['one refusal leaves the others ringing', [['boris', answer(false)]], 'ringing'],
  [
    'the last refusal ends it',
    [
      ['boris', answer(false)],
      ['vera', answer(false)],
    ],
    'declined',
  ],
  [
    'a late refusal is no refusal',
    [later(45), ['boris', answer(false)], ['vera', answer(false)], rows],
    'anna:left boris:missed vera:missed',
  ],
  [
    'nobody answers a finished one',
    [
      ['anna', end],
      ['boris', answer(true)],
    ],
    'CALL_ALREADY_FINISHED',
  ],
  ['nor somebody else’s', [['dina', answer(true)]], 'CALL_NOT_FOUND'],
  [
    'who refused cannot answer any more',
    [
      ['boris', answer(false)],
      ['boris', answer(true)],
    ],
    'CALL_ALREADY_FINISHED',
  ],
  ['hanging up while it rings', [['anna', end], rows], 'anna:left boris:missed vera:missed'],
  [
    'the last two end it together',
    [
      ['boris', answer(true)],
      ['vera', answer(false)],
      ['boris', end],
    ],
    'ended',
  ],
  [
    'three go on as two',
    [
      ['boris', answer(true)],
      ['vera', answer(true)],
      ['boris', end],
    ],
    'active',
  ],
  ['ending what one is not in', [['dina', end]], null],
  [
    'a heartbeat keeps one in',
    [
      ['boris', answer(true)],
      ['vera', answer(false)],
      later(91),
      ['anna', beat],
      ['boris', beat],
      housekeeping,
      status,
    ],
    'active',
  ],
  [
    'silence ends it',
    [['boris', answer(true)], ['vera', answer(false)], later(91), ['anna', beat], housekeeping, status],
    'ended',
  ],
  ['no heartbeat without having answered', [['boris', beat]], 'CALL_ALREADY_FINISHED'],
  ['it rings a minute', [later(61), housekeeping, status], 'missed'],
  [
    'signals go five minutes after it',
    [
      ['anna', end],
      ['server', `update audio_calls set ended_at = now() - interval '6 min'`],
      housekeeping,
      ['server', 'select count(*) from audio_call_signals'],
    ],
    0,
  ],
  [
    'of a flood of signals the newest stay, and those of others, too',
    [
      [
        'boris',
        `insert into audio_call_signals (call_id, sender_id, target_user_id, kind, payload)
          select '${call}', '${boris}', '${anna}', 'ice', jsonb_build_object('n', n) from generate_series(1, 600) n`,
      ],
      ['server', `select count(*) || ' ' || max((payload ->> 'n')::int) from audio_call_signals`],
    ],
    '502 600',
  ],
])('a call: %s', run)

/**
 * An expression without its select, so that one statement can use it twice. The extra arguments
 * land inside the parentheses and have to begin with a comma.
 */
const history = (extra = '') => `get_conversation_call_history('${group}'${extra})`
/**
 * Takes the first item of the list as this person gets it; the same call can have another outcome
 * for somebody else.
 */
const outcome = (who: 'anna' | 'boris' | 'vera'): Step => [
  who,
  `select ${history()} -> 'items' -> 0 ->> 'outcome'`,
]
// The outcome depends on who asks: a call hung up while ringing is cancelled for Anna and missed
// for Vera, and one that rang out is unanswered for its caller. In the case by pages all five
// calls share one time, so the id alone decides the order: after 1013 come 1012, 1011 and 1010,
// three for a page of 2, the last showing that there is more. An empty list of calls to delete is
// refused just like one that is too long.
test.each<Case>([
  [
    'answered, for the caller',
    [['boris', answer(true)], ['vera', answer(false)], ['anna', end], outcome('anna')],
    'completed',
  ],
  [
    'answered, for who took it',
    [['boris', answer(true)], ['vera', answer(false)], ['anna', end], outcome('boris')],
    'completed',
  ],
  [
    'answered, for who did not',
    [['boris', answer(true)], ['boris', end], ['anna', end], outcome('vera')],
    'missed',
  ],
  ['hung up, for the caller', [['anna', end], outcome('anna')], 'cancelled'],
  ['hung up, for the others', [['anna', end], outcome('vera')], 'missed'],
  ['rung out, for the caller', [later(61), housekeeping, outcome('anna')], 'unanswered'],
  [
    'refused, for the caller',
    [['boris', answer(false)], ['vera', answer(false)], outcome('anna')],
    'declined',
  ],
  ['refused, for who refused', [['boris', answer(false)], ['anna', end], outcome('boris')], 'declined'],
  ['broken off', [['server', `update audio_calls set status = 'failed'`], outcome('vera')], 'failed'],
  ['open ones are no history yet', [['anna', `select ${history()} -> 'items'`]], []],
  [
    'hidden for oneself only, on every computer',
    [
      ['anna', end],
      ['anna', `select delete_conversation_call_history('${group}', '{${call}}')`],
      [
        'anna',
        `select jsonb_array_length(${history()} -> 'items') = 0 and ${history()} ->> 'deletionRevision' is not null`,
      ],
    ],
    true,
  ],
  [
    'cleared with the chat, for all',
    [
      ['anna', end],
      ['boris', `select clear_conversation_history('${group}')`],
      ['vera', `select ${history()} -> 'items'`],
    ],
    [],
  ],
  [
    'gone with the retention',
    [
      ['anna', end],
      later(3600),
      ['anna', `select set_conversation_retention('${group}', 5)`],
      ['vera', `select ${history()} -> 'items'`],
    ],
    [],
  ],
  [
    'by pages, with one more to see whether there are others',
    [
      quiet,
      [
        'server',
        `insert into audio_calls (id, conversation_id, caller_id, media_kind, status, created_at)
          select ('00000000-0000-4000-8000-0000000010' || n)::uuid, '${group}', '${anna}', 'audio', 'ended', '2024-01-01' from generate_series(10, 14) n;
        insert into audio_call_participants select id, '${vera}', 'missed' from audio_calls`,
      ],
      [
        'vera',
        `select jsonb_path_query_array(${history(`, '2024-01-01', '${id(1013)}', 2`)}, '$.items[*].id')`,
      ],
    ],
    [id(1012), id(1011), id(1010)],
  ],
  ['not for strangers', [['dina', `select ${history()}`]], 'Чат не найден'],
  [
    'a hundred at once',
    [['anna', `select delete_conversation_call_history('${group}', '{}')`]],
    'За один раз можно удалить от одного до ста звонков.',
  ],
])('the history of calls: %s', run)

// Three that are over: one of the group, one between Anna and Boris, one of the group before Vera's time.
const past: Step = [
  'server',
  `delete from audio_calls;
   insert into audio_calls (id, conversation_id, caller_id, media_kind, status, created_at) values
     ('${id(61)}', '${group}', '${anna}', 'audio', 'ended', now() - interval '1 min'),
     ('${id(62)}', '${direct}', '${boris}', 'video', 'ended', now() - interval '2 min'),
     ('${id(63)}', '${group}', '${boris}', 'audio', 'ended', now() - interval '3 min');
   insert into audio_call_participants select c.id, user_id, 'missed' from audio_calls c
     join conversation_members m using (conversation_id) where c.id <> '${id(63)}' or user_id <> '${vera}'`,
]
/**
 * The field goes into the JSON path and the values become the arguments of the function. With no
 * items the result is an empty array, not null, so people without calls are compared with [].
 */
const recent = (field: string, values = '') =>
  `select jsonb_path_query_array(get_recent_calls(${values}), '$.items[*].${field}')`
// Anna called once and Boris twice, so he sees incoming, outgoing, outgoing. Vera has no place in
// the oldest call and isn't in the direct chat, which leaves her one. Keeping 2 minutes in the
// group drops its call of 3 minutes ago but not the one of 1 minute ago, and the direct chat isn't
// touched. The page starts from the stored time of the first call, read by a subquery so that it
// matches exactly; a page of 1 brings two ids, the second as the sign of more.
test.each<Case>([
  ['of all chats, the newest first', [past, ['anna', recent('id')]], [id(61), id(62), id(63)]],
  ['each with its chat', [past, ['anna', recent('conversationId')]], [group, direct, group]],
  [
    'and as the asking person sees it',
    [past, ['boris', recent('direction')]],
    ['incoming', 'outgoing', 'outgoing'],
  ],
  ['only one’s own', [past, ['vera', recent('id')]], [id(61)]],
  ['none of a chat that one has left', [past, ['gleb', recent('id')]], []],
  ['none for strangers', [past, ['dina', recent('id')]], []],
  ['nor for a computer that was signed out', [past, ['annaElsewhere', recent('id')]], ended],
  [
    'without what was hidden or cleared',
    [
      past,
      ['anna', `select delete_conversation_call_history('${group}', '{${id(61)}}')`],
      ['anna', `select clear_conversation_history('${direct}')`],
      ['anna', recent('id')],
    ],
    [id(63)],
  ],
  [
    'without what the chat keeps no longer',
    [
      past,
      ['server', `update conversations set retention_minutes = 2 where id = '${group}'`],
      ['anna', recent('id')],
    ],
    [id(61), id(62)],
  ],
  [
    'by pages, with one more to see whether there are others',
    [
      past,
      ['anna', recent('id', `(select created_at from audio_calls where id = '${id(61)}'), '${id(61)}', 1`)],
    ],
    [id(62), id(63)],
  ],
])('the calls of everybody: %s', run)
