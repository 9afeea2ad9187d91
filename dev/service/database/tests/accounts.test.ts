/*
 * Plays short scenes of SQL against the database and compares the outcome with one expected value.
 * A step is a speaker, who may be a person, nobody or the server, and a statement; earlier steps
 * prepare, and the last one gives the answer. A refusal counts as an answer too, by its text.
 * Small builders write the statements for three tables of cases: groups, logins and accounts. The
 * expected values presume that each case begins from the same people, chats and devices, whatever
 * the case before it changed.
 */
import { expect, test } from 'vitest'
import { deviceOf, direct, group, id, people, publicKey } from './world.ts'
import { type Case, openStage, type Step } from './stage.ts'

const { play } = openStage()
/**
 * Their places at the start, as the cases presume them: Anna owns the group, Boris is its admin,
 * Vera a member, Gleb has left it, and Dina is outside with a temporary profile.
 */
const { anna, boris, vera, gleb, dina } = people
/**
 * Runs one row of a table. The first column only fills the `%s` of the title. `resolves` fits
 * refusals as well, since `play` returns their text instead of rejecting.
 */
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)

// Groups
const add = (person: string) => `select add_group_member('${group}', '${person}')`
const remove = (person: string) => `select remove_group_member('${group}', '${person}')`
/**
 * The role is free text, so that a case can also ask for 'owner' and be refused.
 */
const promote = (person: string, role: string) =>
  `select set_group_member_role('${group}', '${person}', '${role}')`
/**
 * The two `true` values are the rights over agents and over the project, which a case reads back
 * as one `and`.
 */
const allow = (chat: string, person: string) =>
  `select set_group_member_ai_permissions('${chat}', '${person}', true, true)`
/**
 * Names no person: whoever plays the step is the one who leaves.
 */
const leave = `select leave_group('${group}')`
/**
 * Read as the server, so the speaker's own rights don't narrow the list. Who left keeps a row with
 * `left_at` set and has to be filtered out: after Vera leaves, the text is 'anna:owner
 * boris:admin'.
 */
const roles: Step = [
  'server',
  `select string_agg(handle || ':' || role, ' ' order by handle) from conversation_members join profiles on id = user_id
   where conversation_id = '${group}' and left_at is null`,
]
// Mostly pairs of what one role may do and another may not. In the first case Anna is named twice
// and Dina, who creates the group, names herself: the answer 'member owner' shows one row for
// each. Gleb, added again, counts 0 messages, because the past stays closed to him. Where rights
// are at stake, the refusal's exact text tells which rule stopped the step.
test.each<Case>([
  [
    'a new one has its owner and others once',
    [
      ['dina', `select create_group('{${anna},${anna},${dina}}', 't', 'n', 'a')`],
      ['dina', `select string_agg(role, ' ' order by role) from conversation_members`],
    ],
    'member owner',
  ],
  [
    'not with unknown people',
    [['dina', `select create_group('{${id(77)}}', 't', 'n', 'a')`]],
    'Пользователь не найден',
  ],
  ['a manager adds', [['boris', add(dina)], roles], 'anna:owner boris:admin dina:member vera:member'],
  [
    'who comes back sees only what is said from now on',
    [
      ['boris', add(gleb)],
      ['gleb', 'select count(*) from messages'],
    ],
    0,
  ],
  ['a member adds nobody', [['vera', add(dina)]], 'Нет прав для приглашения участников'],
  ['nobody twice', [['boris', add(vera)]], 'Этот пользователь уже состоит в группе'],
  ['nobody unknown', [['boris', add(id(77))]], 'Пользователь не найден'],
  [
    'nobody into a direct chat',
    [['anna', `select add_group_member('${direct}', '${dina}')`]],
    'Нет прав для приглашения участников',
  ],
  ['a manager removes', [['boris', remove(vera)], roles], 'anna:owner boris:admin'],
  ['never the owner', [['boris', remove(anna)]], 'Владельца группы нельзя удалить'],
  [
    'who is removed during a call learns no more addresses there',
    [
      ['boris', remove(vera)],
      ['vera', 'select count(*) from audio_call_signals'],
    ],
    0,
  ],
  ['a member removes nobody', [['vera', remove(boris)]], 'Нет прав для удаления участников'],
  [
    'the owner names managers',
    [['anna', promote(vera, 'admin')], ['anna', promote(boris, 'member')], roles],
    'anna:owner boris:member vera:admin',
  ],
  [
    'a manager names none',
    [['boris', promote(vera, 'admin')]],
    'Только владелец группы может менять администраторов',
  ],
  ['the owner stays owner', [['anna', promote(anna, 'member')]], 'Роль владельца изменить нельзя'],
  [
    'there is one owner',
    [['anna', promote(vera, 'owner')]],
    'Участник группы может быть администратором или обычным участником.',
  ],
  ['only members have roles', [['anna', promote(gleb, 'admin')]], 'Этот пользователь не состоит в группе'],
  ['members leave', [['vera', leave], roles], 'anna:owner boris:admin'],
  [
    'the owner does not',
    [['anna', leave]],
    'Владелец не может покинуть группу. Передайте владельца или удалите группу.',
  ],
  ['strangers cannot', [['dina', leave]], 'Группа не найдена'],
  [
    'the owner of an AI room shares its rights',
    [
      ['anna', allow(group, vera)],
      [
        'vera',
        `select can_manage_ai_agents and can_manage_ai_project from conversation_members where user_id = '${vera}'`,
      ],
    ],
    true,
  ],
  ['nobody else', [['boris', allow(group, vera)]], 'Только владелец AI-комнаты может выдавать эти права'],
  [
    'no rights without the room',
    [
      ['server', 'delete from ai_rooms'],
      ['anna', allow(group, vera)],
    ],
    'Только владелец AI-комнаты может выдавать эти права',
  ],
  ['not to oneself', [['anna', allow(group, anna)]], 'Права владельца изменить нельзя'],
  ['not to who left', [['anna', allow(group, gleb)]], 'Этот пользователь не состоит в группе'],
])('groups: %s', run)

// Accounts
const entry = (handle: string) =>
  `select jsonb_build_array(is_handle_available('${handle}'), profile_entry_state('${handle}'))`
/**
 * Saves both parts and reads back the name as it was joined: '  Анна  Мария ' and ' Ли' become
 * 'Анна Мария Ли'. The last name may be blank, the first may not.
 */
const name = (first: string, last: string) =>
  `select save_profile_name('${first}', '${last}') ->> 'display_name'`
/**
 * The limit holds for the joined name: 50 and 30 letters with the space between them make 81, one
 * too many.
 */
const badName = 'Имя должно содержать от 1 до 80 обычных символов.'
/**
 * The second argument is the computer that asks, here Anna's own. A case that lies about it has to
 * write its statement out.
 */
const signOut = (device: string) => `select remote_sign_out_device('${device}', '${deviceOf('anna')}')`
/**
 * Gives Anna a second computer, `id(40)`, for the cases to sign out. It has no session noted in
 * its row unless a later step sets one.
 */
const other: Step = [
  'anna',
  `insert into devices (id, user_id, name, public_key) values ('${id(40)}', '${anna}', 'x', '${publicKey('x')}')`,
]
/** By a session of Anna's that is not hers. */
const stolen = (sql: string): Step => [
  'server',
  `insert into auth.sessions (id, user_id) values ('${id(61)}', '${anna}') on conflict do nothing;
   set local role authenticated;
   set local request.jwt.claims = '${JSON.stringify({ sub: anna, session_id: id(61) })}'; ${sql}`,
]

// A registration whose first answer may have got lost
const register = (user: string, secret: string): Step => [
  'server',
  `do $$ begin
     insert into auth.users (id, is_anonymous, raw_user_meta_data) values ('${user}', true,
       '{"handle": "zoya", "display_name": "zoya", "ruvo_entry_version": 2, "registration": "${secret}"}');
   exception when unique_violation then null; end $$`,
]
/**
 * Creates an anonymous account from what a page tells about itself. The JSON stands inside a
 * quoted SQL text, so `told` must not contain an apostrophe.
 */
const signUp = (told: object): Step => [
  'server',
  `insert into auth.users (id, is_anonymous, raw_user_meta_data) values ('${id(82)}', true, '${JSON.stringify(told)}')`,
]
const named: Step = ['server', `select display_name from profiles where id = '${id(82)}'`]
/**
 * Moves the creation of every account back by 61 minutes instead of waiting, just past a full
 * hour.
 */
const anHourLater: Step = ['server', `update auth.users set created_at = created_at - interval '61 min'`]
/**
 * Each `register` asks for the handle 'zoya', so this id tells which of the two attempts holds it,
 * `id(80)` or `id(81)`.
 */
const owner: Step = ['server', `select id from profiles where handle = 'zoya'`]
// The first four cases are about who keeps a handle. With the same secret the second attempt takes
// over at once; with another it fails on the unique handle, which `register` swallows, until an
// hour has passed. A device row means the page came forward, and then even the hour changes
// nothing. In the others, 'аnna' begins with a Cyrillic letter among Latin ones and is refused,
// while 'анна' is Cyrillic throughout. A name of invisible characters falls back to the handle,
// and the mark that reverses writing is dropped.
test.each<Case>([
  [
    'the same computer begins again at once',
    [register(id(80), 'one'), register(id(81), 'one'), owner],
    id(81),
  ],
  ['nobody else gets in between', [register(id(80), 'one'), register(id(81), 'two'), owner], id(80)],
  [
    'until it is clear that nobody goes on',
    [register(id(80), 'one'), anHourLater, register(id(81), 'two'), owner],
    id(81),
  ],
  [
    'a page that came forward keeps it',
    [
      register(id(80), 'one'),
      [
        'server',
        `insert into devices (id, user_id, name, public_key) values ('${id(40)}', '${id(80)}', 'x', '${publicKey('x')}')`,
      ],
      anHourLater,
      register(id(81), 'two'),
      owner,
    ],
    id(80),
  ],
  [
    'a registration takes none that looks like another',
    [signUp({ handle: 'аnna', ruvo_entry_version: 2 })],
    'Логин может состоять из латинских букв, цифр и подчёркивания.',
  ],
  ['a temporary profile may be Cyrillic', [signUp({ handle: 'анна', display_name: 'Анна' }), named], 'Анна'],
  [
    'a name that can’t be seen gives way to it',
    [signUp({ handle: 'anna_2', display_name: '\u3164 \u200b' }), named],
    'anna_2',
  ],
  [
    'a name turns no writing round',
    [signUp({ handle: 'anna_2', display_name: '\u202eанна' }), named],
    'анна',
  ],
  [
    'no account begins with an address of its own choice',
    [['server', `insert into auth.users (email) values ('${anna.replaceAll('-', '')}@login.example')`]],
    'Регистрация по почте не ведётся.',
  ],
])('a login: %s', run)

// After the handles and names, most cases ask what signing out `id(40)` must end. `stolen` speaks
// through session `id(61)`, and its count of 0 messages means that session no longer reads
// anything, whether it had touched another device row, stood in no row, or had written one already
// signed out. Prepared ways back count as well: the sum of tokens and links not cancelled has to
// be 0. At the end, deleting Anna makes Boris, the admin, owner of the group, and leaves him one
// conversation because their direct chat goes with her.
test.each<Case>([
  ['a free handle', [['nobody', entry('новый_1')]], [true, 'available']],
  ['a taken one', [['nobody', entry('anna')]], [false, 'occupied']],
  [
    'one with a password',
    [
      ['server', `update auth.users set encrypted_password = 'x'`],
      ['nobody', entry('anna')],
    ],
    [false, 'password'],
  ],
  ['an impossible one', [['nobody', entry('Anna!')]], [false, 'occupied']],
  ['a name is tidied', [['anna', name('  Анна  Мария ', ' Ли')]], 'Анна Мария Ли'],
  ['one name is enough', [['anna', name('Анна', ' ')]], 'Анна'],
  ['none is not', [['anna', name(' ', 'Ли')]], badName],
  ['invisible letters could imitate somebody', [['anna', name('Анна\u200b', '')]], badName],
  ['nor do letters without a shape make a name', [['anna', name('\u3164\u2800', '')]], badName],
  [
    'a million accents keep nobody waiting',
    [['anna', name(`a${'\u0301\u0316'.repeat(200_000)}`, '')]],
    badName,
  ],
  ['the whole name counts', [['anna', name('а'.repeat(50), 'б'.repeat(30))]], badName],
  [
    'another computer is signed out',
    [
      other,
      ['anna', signOut(id(40))],
      ['anna', `select signed_out_at is not null from devices where id = '${id(40)}'`],
    ],
    true,
  ],
  [
    'its session ends with it',
    [
      other,
      ['server', `update devices set session_id = '${id(61)}' where id = '${id(40)}'`],
      ['anna', signOut(id(40))],
      ['server', `select count(*) from private.ended_sessions where session_id = '${id(61)}'`],
    ],
    1,
  ],
  [
    'also when that session had written another row',
    [
      other,
      stolen(`update devices set last_seen_at = now() where id = '${id(40)}'`),
      stolen(`update devices set last_seen_at = now() where id = '${deviceOf('anna')}'`),
      ['anna', signOut(id(40))],
      stolen('select count(*) from messages'),
    ],
    0,
  ],
  [
    'and sessions that stand in no list',
    [
      other,
      [
        'server',
        `insert into auth.sessions (id, user_id, created_at) values ('${id(61)}', '${anna}', now() - interval '1 hour')`,
      ],
      ['anna', signOut(id(40))],
      stolen('select count(*) from messages'),
    ],
    0,
  ],
  [
    'a row that is signed out already hides no session',
    [
      ['server', `insert into auth.sessions (id, user_id) values ('${id(61)}', '${anna}')`],
      stolen(
        `insert into devices (id, user_id, name, public_key, signed_out_at)
         values ('${id(42)}', '${anna}', 'x', '${publicKey('x')}', now())`,
      ),
      stolen(`update devices set last_seen_at = now() where id = '${id(42)}'`),
      other,
      ['anna', signOut(id(40))],
      stolen('select count(*) from messages'),
    ],
    0,
  ],
  [
    'what it prepared for its return is gone',
    [
      other,
      ['anna', 'select create_device_link()'],
      [
        'server',
        `insert into auth.one_time_tokens (user_id, token_type, token_hash) values ('${anna}', 'recovery_token', 'x')`,
      ],
      ['anna', signOut(id(40))],
      [
        'server',
        `select (select count(*) from auth.one_time_tokens)
           + (select count(*) from private.device_links where state <> 'cancelled')`,
      ],
    ],
    0,
  ],
  [
    'an access token that outlived its session reads nothing',
    [
      ['server', `delete from auth.sessions where user_id = '${anna}'`],
      ['anna', 'select count(*) from messages'],
    ],
    0,
  ],
  [
    'nobody has so many that others only wrap keys for them',
    [
      [
        'anna',
        `insert into devices (id, user_id, name, public_key)
         select gen_random_uuid(), '${anna}', 'x', '${publicKey('x')}' from generate_series(1, 200)`,
      ],
    ],
    'Слишком много компьютеров. Отключите лишние в настройках.',
  ],
  [
    'never this one',
    [['anna', signOut(deviceOf('anna'))]],
    'Нельзя отключить текущее устройство с этого экрана',
  ],
  [
    'nor under a false name',
    [['anna', `select remote_sign_out_device('${deviceOf('anna')}', '${id(40)}')`]],
    'Нельзя отключить текущее устройство с этого экрана',
  ],
  ['nor somebody else’s', [['anna', signOut(deviceOf('boris'))]], 'Устройство уже отключено или не найдено'],
  [
    'a temporary profile ends itself',
    [
      ['dina', 'select delete_current_anonymous_account()'],
      ['server', `select count(*) from profiles where id = '${dina}'`],
    ],
    0,
  ],
  [
    'and may repeat it',
    [
      ['dina', 'select delete_current_anonymous_account()'],
      ['dina', 'select delete_current_anonymous_account()'],
    ],
    true,
  ],
  [
    'not one with a password',
    [
      ['server', `update auth.users set encrypted_password = 'x'`],
      ['dina', 'select delete_current_anonymous_account()'],
    ],
    'Профиль с паролем или телефоном удаляется только с подтверждением.',
  ],
  [
    'a group outlives its owner',
    [['server', `select private.delete_account('${anna}')`], roles],
    'boris:owner vera:member',
  ],
  [
    'direct chats go for both',
    [
      ['server', `select private.delete_account('${anna}')`],
      ['boris', 'select count(*) from conversations'],
    ],
    1,
  ],
  [
    'an empty group goes',
    [
      ['server', `delete from conversation_members where user_id in ('${boris}', '${vera}')`],
      ['server', `select private.delete_account('${anna}')`],
      ['server', 'select count(*) from conversations'],
    ],
    0,
  ],
])('accounts: %s', run)
