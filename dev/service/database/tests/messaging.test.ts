/*
 * Plays short scenes of messaging against the database: finding people, opening direct chats,
 * sending and reading, chat settings, and handing on keys. Each case lists steps of a person and
 * an SQL statement, and run compares the answer of the last one, or the error text it ended with.
 * Builders that return a string leave open who runs them, while those typed as Step have the
 * person fixed. Where a rule depends on time, a server step moves the stored times back instead of
 * waiting. The limits and the Russian error texts are part of what is checked, so a change to
 * either in the database has to be made here too.
 */
import { expect, test } from 'vitest'
import { deviceOf, direct, elsewhere, group, id, people, publicKey, said, saying } from './world.ts'
import { type Case, ended, openStage, type Step } from './stage.ts'

const { play } = openStage()
const { anna, boris, vera, gleb, dina } = people
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)

// People
const search = (query: string): string =>
  `select coalesce(string_agg(handle, ' '), '') from search_profiles('${query}')`
/**
 * Three people who all match 'ol' in different ways: Vera by handle and name, Boris by a Russian
 * name alone, Gleb by a Russian name and a handle in the automatic form. That form is 'u_' and the
 * first 22 hex digits of the id, which is why the first case can spell it out.
 */
const olgas: Step = [
  'server',
  `update profiles set handle = 'shop_7', display_name = 'Ольга Щукина' where id = '${boris}';
   update profiles set handle = 'olga', display_name = 'Olga' where id = '${vera}';
   update profiles set handle = 'u_' || left(replace(id::text, '-', ''), 22), display_name = 'Олег' where id = '${gleb}'`,
]
test.each<Case>([
  [
    'by the start of a name in either alphabet, handles first',
    [olgas, ['anna', search('ol')]],
    'olga shop_7 u_0000000000004000800000',
  ],
  ['by a name typed in Russian', [olgas, ['anna', search(' Ольга')]], 'olga shop_7'],
  ['by handle alone after an at sign', [olgas, ['anna', search('@ol')]], 'olga'],
  ['never by an automatic handle', [olgas, ['anna', search('@u_')]], ''],
  ['never by a wildcard', [olgas, ['anna', search('%%')]], ''],
  ['an underscore is a letter like others', [olgas, ['anna', search('s_')]], ''],
  ['never by a later word', [olgas, ['anna', search('щук')]], ''],
  ['never oneself', [['anna', search('anna')]], ''],
  ['not by one letter', [['anna', search('b')]], ''],
  ['not without a session', [['annaElsewhere', search('boris')]], ended],
])('people are found: %s', run)

// Direct chats
const open = (person: string) => `select created from create_direct('${person}')`
/**
 * One second past the minute for which the first caller is trusted to bring the key. It changes
 * all chats, so it must come after the create_direct step it is meant to age.
 */
const aMinuteLater: Step = ['server', `update conversations set key_promised_at = now() - interval '61 s'`]
// The answer, created, tells the caller to make the key. Dina gets false while Anna's minute runs
// and true once it is over. The chat with Boris already has a key, so its old promise hands the
// task to nobody. Oneself and an unknown id get the same refusal.
test.each<Case>([
  ['the first caller makes the key', [['anna', open(dina)]], true],
  [
    'the other side finds the same one',
    [
      ['anna', open(dina)],
      ['dina', open(anna)],
    ],
    false,
  ],
  [
    'a lost answer is given again after a minute',
    [['anna', open(dina)], aMinuteLater, ['dina', open(anna)]],
    true,
  ],
  ['but not when a key came', [aMinuteLater, ['anna', open(boris)]], false],
  ['never with oneself', [['anna', open(anna)]], 'Пользователь не найден'],
  ['never with nobody', [['anna', open(id(77))]], 'Пользователь не найден'],
])('a direct chat: %s', run)

// Messages: unread, delivered, read
const longPast: Step = [
  'server',
  `alter table messages disable trigger user;
   insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad, created_at)
     select gen_random_uuid(), '${group}', '${anna}', 'text', 'c', 'n', 'a', now() - make_interval(mins => n)
     from generate_series(1, 2000) n;
   alter table messages enable trigger user`,
]
/**
 * Has to follow longPast, whose 2000 messages it reads. Those go in with the user triggers off, so
 * nothing the triggers do happens for them, and their unread rows are added here by hand. Rows
 * that exist already are left as they are.
 */
const longUnread: Step = [
  'server',
  `insert into private.unread select '${boris}', id, conversation_id from messages
   where conversation_id = '${group}' on conflict do nothing`,
]
/**
 * Not a mere look: it also marks messages as delivered, which some cases below rely on. A chat
 * with nothing unread is absent from the object instead of showing 0.
 */
const unread = `select coalesce(jsonb_object_agg(conversation_id, unread_count), '{}') from get_unread_counts()`
/**
 * Answers how many are still unread in the chat. Boris has 3 in the group and names three
 * messages, but said.anna is from the direct chat and said.boris is his own, so just said.group
 * counts and 2 remain.
 */
const read = (chat: string, ...messages: string[]) =>
  `select mark_visible_messages_read('${chat}', '{${messages.join()}}')`
/**
 * Asks about three messages, two of Anna's and one of Boris's; whoever asks gets back their own.
 */
const states = `select coalesce(jsonb_object_agg(message_id, status), '{}')
  from get_message_delivery_states_for_messages('{${said.anna},${said.boris},${said.group}}')`
/**
 * The first edit sets a known time, the second applies the change under test, and Boris then reads
 * whether the time matches. New words with the old time or with null get a time from the database,
 * so both comparisons give false. A different time that is named, 2031, is kept, and so is the old
 * one when the words are the same.
 */
const edited = (change: string, time: string): Step[] => [
  ['anna', `update messages set ciphertext = 'x', edited_at = '2030-01-01' where id = '${said.anna}'`],
  ['anna', `update messages set ${change} where id = '${said.anna}'`],
  ['boris', `select edited_at ${time} from messages where id = '${said.anna}'`],
]
const deleted: Step = ['anna', `delete from messages where id = '${said.anna}'`]
/**
 * PostgreSQL reads 'tomorrow' as a date, so nothing deleted in the test can be later than that.
 */
const missed = (since: string) => `select get_deleted_messages('${since}') -> 'ids'`
/**
 * Without coalesce an aggregate over no rows is null, which is what the stranger's case expects.
 */
const visible = `select jsonb_object_agg(conversation_id, message_id) from get_conversation_previews('{${direct},${group}}')`
// The limits are tried one past the edge: 101 ids to read, 201 to ask about, 11 to send. The first
// two repeat one id, so repeats count towards the limit. Of the 2000 and more unread, a single
// call delivers 500 and leaves the rest for later calls. In the batch of ten now() would be the
// same for all rows, so the times have to be spread by the database: ten new ones and two from
// before make 12.
test.each<Case>([
  ['what others said and has not expired is unread', [['boris', unread]], { [direct]: 1, [group]: 3 }],
  ['reading counts down', [['boris', read(direct, said.anna)]], 0],
  ['reading marks only what was meant', [['boris', read(group, said.anna, said.boris, said.group)]], 2],
  ['strangers mark nothing', [['dina', read(direct, said.anna)]], 'Чат не найден'],
  [
    'a hundred at once',
    [['boris', read(direct, ...Array<string>(101).fill(said.anna))]],
    'За один раз можно отметить не больше ста сообщений.',
  ],
  ['who was away hears what was deleted', [deleted, ['boris', missed('2020-01-01')]], [said.anna]],
  ['but not what they heard before', [deleted, ['boris', missed('tomorrow')]], []],
  ['and strangers hear nothing', [deleted, ['dina', missed('2020-01-01')]], []],
  ['only own messages have a state', [['boris', states]], { [said.boris]: 'sent' }],
  [
    'loading the list delivers',
    [
      ['boris', unread],
      ['anna', states],
    ],
    { [said.anna]: 'delivered', [said.group]: 'delivered' },
  ],
  [
    'so does a sign of life',
    [
      ['vera', `update devices set last_seen_at = now() where id = '${deviceOf('vera')}'`],
      ['anna', states],
    ],
    { [said.anna]: 'delivered', [said.group]: 'delivered' },
  ],
  [
    'after a long absence that is told by and by',
    [
      longPast,
      longUnread,
      ['boris', unread],
      ['server', `select count(*) from private.unread where delivered`],
    ],
    500,
  ],
  ['other words show when they were changed', edited(`ciphertext = 'y'`, `= '2030-01-01'`), false],
  ['also without a time', edited(`ciphertext = 'y', edited_at = null`, 'is null'), false],
  [
    'the time that the page names stays',
    edited(`ciphertext = 'y', edited_at = '2031-01-01'`, `= '2031-01-01'`),
    true,
  ],
  ['and so do the same words', edited(`ciphertext = 'x'`, `= '2030-01-01'`), true],
  [
    'one reader is enough',
    [
      ['vera', read(group, said.group)],
      ['boris', unread],
      ['anna', states],
    ],
    { [said.anna]: 'delivered', [said.group]: 'read' },
  ],
  [
    'two hundred at once',
    [
      [
        'anna',
        `select * from get_message_delivery_states_for_messages(array_fill('${id(1)}'::uuid, '{201}'))`,
      ],
    ],
    'За один раз можно спросить не больше чем о двухстах сообщениях.',
  ],
  ['the list shows the newest of each chat', [['vera', visible]], { [group]: said.group }],
  ['nothing of other people’s chats', [['dina', visible]], null],
  [
    'a repeated send brings nothing back',
    [
      ['anna', `delete from messages where id = '${said.anna}'`],
      ['anna', saying(said.anna, direct, 'anna')],
      ['anna', `select count(*) from messages where id = '${said.anna}'`],
    ],
    0,
  ],
  [
    'eleven messages at once',
    [
      [
        'anna',
        `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad)
      select gen_random_uuid(), '${direct}', '${anna}', 'text', 'c', 'n', 'a' from generate_series(1, 11)`,
      ],
    ],
    'За один раз можно отправить не больше десяти сообщений в один чат.',
  ],
  [
    'times rise within one batch',
    [
      [
        'anna',
        `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad)
        select gen_random_uuid(), '${direct}', '${anna}', 'text', 'c', 'n', 'a' from generate_series(1, 10)`,
      ],
      [
        'anna',
        `select count(distinct created_at) from messages where ciphertext = 'c' and conversation_id = '${direct}'`,
      ],
    ],
    12,
  ],
])('messages: %s', run)

// Settings of a chat, and its end
const retention = (chat: string, minutes: number | null) =>
  `select set_conversation_retention('${chat}', ${minutes})`
const clear = (chat: string) => `select clear_conversation_history('${chat}')`
/**
 * Clearing or deleting a chat with a long past hides it at once; this step removes the rows that
 * were left behind.
 */
const housekeeping: Step = ['server', 'select private.housekeeping()']
/**
 * Counts what Anna can see. Rows that are hidden but not yet deleted show up only when the server
 * counts them, as some cases below do.
 */
const left = (chat: string): Step => [
  'anna',
  `select count(*) from messages where conversation_id = '${chat}'`,
]
// With 5 minutes set, the two messages of the direct chat and the one said afterwards expire
// between 5 and 6 minutes from now, hence 3. Taking it back is checked with count(expires_at),
// which skips nulls, so 0 means that no visible message has an end. In the case about housekeeping
// the message has no expiry of its own, but the retention of 5 minutes was set 6 minutes ago, and
// that alone is enough to delete it.
test.each<Case>([
  ['either side of a direct chat sets its retention', [['boris', retention(direct, 5)]], 5],
  [
    'it counts for what was said already and for what comes',
    [
      ['boris', retention(direct, 5)],
      ['boris', saying(id(30), direct, 'boris')],
      [
        'boris',
        `select count(*) from messages where expires_at between now() + interval '5 min' and now() + interval '6 min'`,
      ],
    ],
    3,
  ],
  [
    'and is taken back',
    [
      ['boris', retention(direct, 5)],
      ['anna', retention(direct, null)],
      ['anna', `select count(expires_at) from messages`],
    ],
    0,
  ],
  ['a plain member sets none', [['vera', retention(group, 5)]], 'Нет прав для изменения автоудаления'],
  ['an hour at most', [['anna', retention(direct, 61)]], 'Укажите время от 1 до 60 минут'],
  ['a manager clears the group', [['boris', clear(group)], left(group)], 0],
  ['either side clears a direct chat', [['boris', clear(direct)], left(direct)], 0],
  ['a long past is out of sight at once', [longPast, ['boris', clear(group)], left(group)], 0],
  [
    'and nothing of it is unread',
    [longPast, longUnread, ['anna', clear(group)], ['boris', unread]],
    { [direct]: 1 },
  ],
  [
    'and deleted soon',
    [
      longPast,
      ['boris', clear(group)],
      housekeeping,
      ['server', `select count(*) from messages where conversation_id = '${group}'`],
    ],
    0,
  ],
  [
    'a deleted chat leaves nothing unread',
    [longPast, longUnread, ['anna', `delete from conversations where id = '${group}'`], ['boris', unread]],
    { [direct]: 1 },
  ],
  [
    'and its past goes with it',
    [
      longPast,
      ['anna', `delete from conversations where id = '${group}'`],
      housekeeping,
      ['server', `select count(*) from messages where conversation_id = '${group}'`],
    ],
    0,
  ],
  [
    'what a new retention did not reach singly goes when its time is up',
    [
      ['anna', retention(group, 5)],
      [
        'server',
        `update messages set expires_at = null where id = '${said.beforeVera}';
        update conversations set retention_changed_at = now() - interval '6 min' where id = '${group}'`,
      ],
      housekeeping,
      ['anna', `select count(*) from messages where id = '${said.beforeVera}'`],
    ],
    0,
  ],
  [
    'a plain member clears nothing',
    [['vera', clear(group)]],
    'Только владелец или администратор может удалить историю группы',
  ],
  ['a stranger clears nothing', [['dina', clear(direct)]], 'Чат не найден'],
  [
    'silence is one’s own',
    [['boris', `select set_conversation_notification_sound('${group}', false, '2030-01-01')`]],
    { mutedIndefinitely: false, mutedUntil: '2030-01-01T00:00:00+00:00' },
  ],
  [
    'who is here and who was',
    [
      ['vera', `update devices set last_seen_at = '1970-01-01' where id = '${deviceOf('vera')}'`],
      [
        'anna',
        `select jsonb_object_agg(m ->> 'userId', m -> 'onlineUntil' <> 'null' and m -> 'lastSeenAt' <> 'null')
        from jsonb_array_elements(get_conversation_presence('${group}') -> 'members') m`,
      ],
    ],
    { [anna]: true, [boris]: true, [vera]: false },
  ],
  ['not for strangers', [['dina', `select get_conversation_presence('${group}')`]], 'Чат не найден'],
])('settings: %s', run)

// Keys
const ask = (chat: string, person: keyof typeof people) =>
  `select request_conversation_key_copy('${chat}', '${deviceOf(person)}')`
/**
 * The ciphertext 'new' is the mark to look for: the copies that are there from the start hold 'k',
 * so the answer shows whether a copy was replaced.
 */
const wrap = (chat: string, recipient: string, sender: keyof typeof people) =>
  `select store_conversation_device_key('${chat}', '${recipient}', '${deviceOf(sender)}', 'e', 'new', 'n', 'a', 1)`
/**
 * The function answers for whoever calls it, across their chats; this keeps to the direct one.
 * Sorted, with [] for none, so that the comparison is stable.
 */
const missing = `select coalesce(jsonb_agg(recipient_device_id order by recipient_device_id), '[]')
  from missing_key_copies() where conversation_id = '${direct}'`
const inGroup = (person: keyof typeof people): Step => [
  'server',
  `select key_ciphertext from conversation_device_keys
   where conversation_id = '${group}' and recipient_device_id = '${deviceOf(person)}'`,
]
/**
 * The same copy for Vera's computer, but from Boris and marked 'false'. The quotes are part of
 * what is replaced, so no other argument is touched.
 */
const falseCopy: Step = ['boris', wrap(group, deviceOf('vera'), 'boris').replace("'new'", "'false'")]
/**
 * Narrowed to Vera's computer, because other devices of the group may lack copies as well and
 * would blur the answer.
 */
const lacking = `select coalesce(jsonb_agg(recipient_device_id), '[]') from missing_key_copies()
  where conversation_id = '${group}' and recipient_device_id = '${deviceOf('vera')}'`
/**
 * No condition is needed, since Boris sees a single copy here. A second one would show as two
 * words.
 */
const kept: Step = ['boris', `select string_agg(key_ciphertext, ' ') from conversation_device_keys`]
/** Anna was asked for the key of a new chat, and a minute later Dina was. */
const askedInTurn: Step[] = [['anna', open(dina)], aMinuteLater, ['dina', open(anna)]]
/**
 * The id of a new chat is not known when the steps are written, so the quoted '-' is swapped for a
 * subquery that finds the chat through the other person. The maker wraps the key for its own
 * computer, and other is a user id, not a name.
 */
const firstCopy = (maker: 'anna' | 'dina', other: string): Step => [
  maker,
  wrap('-', deviceOf(maker), maker).replace("'-'", `(select conversation_id from create_direct('${other}'))`),
]
/**
 * One text covers three refusals: the recipient is a stranger's computer, it is signed out, or the
 * sending computer is not the caller's.
 */
const betweenMembers = 'Ключ можно передать только между устройствами участников чата'
// A copy that is not wanted raises no error, so the cases read the stored word afterwards. In the
// direct chat 'k' gives way to 'new' only after Boris asked or his public key changed. In the
// group the owner's copy wins in either order: it replaces 'false', and a later 'false' does not
// replace it. Truncating the changes between two requests leaves just those of the second to
// count, and there are 0. The accepted first copy answers '', as the function returns nothing.
test.each<Case>([
  ['a member asks for its own computer', [['vera', ask(group, 'vera')]], true],
  [
    'asking again at once is no news',
    [
      ['vera', ask(group, 'vera')],
      ['server', 'truncate realtime.changes'],
      ['vera', ask(group, 'vera')],
      ['server', 'select count(*) from realtime.changes'],
    ],
    0,
  ],
  ['not for somebody else’s', [['vera', ask(group, 'boris')]], 'Устройство не зарегистрировано'],
  ['not after leaving', [['gleb', ask(group, 'gleb')]], 'Чат не найден'],
  [
    'the first copy of a new chat comes from whoever was asked last',
    [...askedInTurn, firstCopy('anna', dina)],
    'Ключ этого чата создаёт собеседник',
  ],
  [
    'then it decides, and the other one may hand it on',
    [...askedInTurn, firstCopy('dina', anna), firstCopy('anna', dina)],
    '',
  ],
  ['a good copy is kept', [['anna', wrap(direct, deviceOf('boris'), 'anna')], kept], 'k'],
  [
    'a requested one is replaced',
    [['boris', ask(direct, 'boris')], ['anna', wrap(direct, deviceOf('boris'), 'anna')], kept],
    'new',
  ],
  [
    'so is one for a key that is no more',
    [
      ['boris', `update devices set public_key = '${publicKey('z')}' where id = '${deviceOf('boris')}'`],
      ['anna', wrap(direct, deviceOf('boris'), 'anna')],
      kept,
    ],
    'new',
  ],
  [
    'in a group, the owner’s counts more than a false one that came first',
    [falseCopy, ['anna', wrap(group, deviceOf('vera'), 'anna')], inGroup('vera')],
    'new',
  ],
  [
    'and nobody replaces the owner’s',
    [['anna', wrap(group, deviceOf('vera'), 'anna')], falseCopy, inGroup('vera')],
    'new',
  ],
  [
    'so the owner’s page hears of what others were first with',
    [falseCopy, ['anna', lacking]],
    [deviceOf('vera')],
  ],
  ['once', [falseCopy, ['anna', wrap(group, deviceOf('vera'), 'anna')], ['anna', lacking]], []],
  ['strangers get none', [['anna', wrap(direct, deviceOf('dina'), 'anna')]], betweenMembers],
  ['signed-out computers get none', [['anna', wrap(direct, elsewhere, 'anna')]], betweenMembers],
  ['nobody sends in another’s name', [['boris', wrap(direct, deviceOf('boris'), 'anna')]], betweenMembers],
  ['what lacks a copy or asked for one', [['boris', missing]], [deviceOf('anna')]],
  [
    'nothing once it is there',
    [
      ['boris', wrap(direct, deviceOf('anna'), 'boris')],
      ['boris', missing],
    ],
    [],
  ],
])('keys: %s', run)
