import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  call,
  type Caller,
  deviceOf,
  direct,
  elsewhere,
  group,
  id,
  openWorld,
  people,
  publicKey,
  said,
  saying,
} from './world.ts'

type Outcome = number | string
type Case = [what: string, sql: string, outcomes: Partial<Record<Caller, Outcome>>]

const refused = '42501'
const { anna, boris, dina } = people
const photo = (folder: string, owner: string) => `${folder}/${owner}/${id(70)}.jpg`

// How many rows the caller finds or changes; `refused` where the page must hear an error instead.
const cases: Case[] = [
  [
    'reads memberships',
    'select * from conversation_members',
    // a signed-out computer still sees its own two, so that it does not take itself for chatless
    { anna: 6, boris: 6, vera: 4, gleb: 1, dina: 0, annaElsewhere: 2, nobody: refused },
  ],
  [
    'reads conversations',
    'select id, kind, updated_at from conversations',
    { anna: 2, boris: 2, vera: 1, gleb: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  ['reads who is with whom', 'select direct_key from conversations', { anna: refused }],
  [
    'reads messages, since joining and until they expire',
    'select id, ciphertext from messages',
    { anna: 5, boris: 5, vera: 1, gleb: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'reads reactions',
    'select * from message_reactions',
    { anna: 1, boris: 1, vera: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'reads profiles of people in shared chats',
    'select id, handle from profiles',
    { anna: 3, vera: 3, gleb: 1, dina: 1, annaElsewhere: 1, nobody: refused },
  ],
  [
    'reads their computers',
    'select id, user_id, public_key, signed_out_at from devices',
    { anna: 4, boris: 4, gleb: 1, dina: 1, annaElsewhere: 2, nobody: refused },
  ],
  ['reads when a computer was last seen', 'select seen_at from devices', { anna: refused }],
  [
    'reads wrapped keys of its own computers',
    'select conversation_id, key_ciphertext from conversation_device_keys',
    { anna: 0, boris: 1, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'reads key requests',
    'select * from conversation_key_requests',
    { boris: 1, vera: 0, dina: 0, nobody: refused },
  ],
  ['reads AI rooms', 'select * from ai_rooms', { vera: 1, gleb: 0, dina: 0, nobody: refused }],

  [
    'sends a message',
    `${saying(id(30), direct, 'anna')} returning id`,
    { anna: 1, boris: refused, dina: refused, annaElsewhere: refused, nobody: refused },
  ],
  ['sends into a chat it left', saying(id(30), group, 'gleb'), { gleb: refused }],
  ['sends into a chat that is none', saying(id(30), id(77), 'anna'), { anna: refused }],
  [
    'chooses the time of a message',
    `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad, created_at)
     values ('${id(30)}', '${direct}', '${anna}', 'text', 'c', 'n', 'a', '2020-01-01')`,
    { anna: refused },
  ],
  [
    'edits a message',
    `update messages set ciphertext = 'x', edited_at = now() where id = '${said.anna}' returning id`,
    { anna: 1, boris: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'moves a message',
    `update messages set conversation_id = '${group}' where id = '${said.anna}'`,
    { anna: refused },
  ],
  [
    'deletes a message',
    `delete from messages where id = '${said.anna}' returning id`,
    { anna: 1, boris: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'reacts',
    `insert into message_reactions values ('${said.boris}', '${anna}', '🎉')
     on conflict (message_id, user_id) do update set message_id = excluded.message_id, user_id = excluded.user_id,
       emoji = excluded.emoji returning emoji`,
    { anna: 1, boris: refused, dina: refused, annaElsewhere: refused, nobody: refused },
  ],
  [
    'reacts to what it cannot see',
    `insert into message_reactions values ('${said.anna}', '${dina}', '🎉')`,
    { dina: refused },
  ],
  [
    'takes a reaction back',
    `delete from message_reactions returning emoji`,
    { boris: 1, anna: 0, dina: 0, nobody: refused },
  ],
  [
    'names the group',
    `update conversations set title_ciphertext = 'x', updated_at = now() where id = '${group}' returning id`,
    { anna: 1, boris: 1, vera: 0, gleb: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'names a direct chat',
    `update conversations set title_ciphertext = 'x' where id = '${direct}' returning id`,
    { anna: 0 },
  ],
  ['shortens a retention by hand', 'update conversations set retention_minutes = 1', { anna: refused }],
  [
    'deletes the group',
    `delete from conversations where id = '${group}' returning id`,
    { anna: 1, boris: 0, dina: 0 },
  ],
  [
    'deletes the direct chat',
    `delete from conversations where id = '${direct}' returning id`,
    { boris: 1, vera: 0 },
  ],
  ['makes itself owner', `update conversation_members set role = 'owner'`, { boris: refused }],
  ['joins by itself', `insert into conversation_members values ('${group}', '${dina}')`, { dina: refused }],
  [
    'marks an AI room',
    // the owner may: it only is one already
    `insert into ai_rooms (conversation_id) values ('${group}')`,
    { anna: '23505', boris: refused, vera: refused, dina: refused },
  ],

  [
    'sets its own photo',
    `update profiles set avatar_path = '${photo('profiles', anna)}', updated_at = now() where id = '${anna}' returning id`,
    { anna: 1, boris: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    "shows somebody else's file as its photo",
    `update profiles set avatar_path = '${photo('profiles', boris)}'`,
    { anna: '23514' },
  ],
  ['changes its handle', `update profiles set handle = 'queen'`, { anna: refused }],
  [
    'gives a sign of life',
    `update devices set last_seen_at = now() where id = '${deviceOf('anna')}' and signed_out_at is null returning id`,
    { anna: 1, boris: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'registers a computer by upsert',
    `insert into devices (id, user_id, name, public_key, push_token, signed_out_at, last_seen_at)
     values ('${id(40)}', '${anna}', 'Компьютер', '${publicKey('x')}', null, null, now())
     on conflict (id) do update set id = excluded.id, user_id = excluded.user_id, name = excluded.name,
       public_key = excluded.public_key, push_token = excluded.push_token, signed_out_at = excluded.signed_out_at,
       last_seen_at = excluded.last_seen_at returning id`,
    { anna: 1, boris: refused, annaElsewhere: refused, nobody: refused },
  ],
  [
    "takes over somebody's computer",
    `insert into devices (id, user_id, name, public_key) values ('${deviceOf('boris')}', '${anna}', 'x', '${publicKey('x')}')
     on conflict (id) do update set public_key = excluded.public_key`,
    { anna: refused },
  ],
  ['deletes a computer', `delete from devices where id = '${elsewhere}'`, { anna: refused }],
  [
    'keeps a backup of its keys',
    `insert into profile_key_backups values ('${anna}', 1, 'a', 'k', 1, '${'s'.repeat(22)}==', 'c', 'n', 'a', now())
     on conflict (user_id) do update set user_id = excluded.user_id, salt = excluded.salt returning user_id`,
    { anna: 1, boris: refused, annaElsewhere: refused, nobody: refused },
  ],
  [
    'seals that backup with a word that others know',
    `insert into profile_key_backups values ('${anna}', 1, 'a', 'k', 1, 'cnV2bzpzaWduLWlu', 'c', 'n', 'a', now())`,
    { anna: '23514' },
  ],
  [
    'reads calls',
    'select * from audio_calls join audio_call_participants p on p.call_id = id',
    { anna: 3, vera: 3, gleb: 0, dina: 0, annaElsewhere: 0, nobody: refused },
  ],
  [
    'reads signals meant for it',
    'select * from audio_call_signals',
    { anna: 2, boris: 2, vera: 1, gleb: 0, nobody: refused },
  ],
  [
    'signals to the caller while being rung',
    `insert into audio_call_signals (call_id, sender_id, target_user_id, kind, payload)
     values ('${call}', '${boris}', '${anna}', 'answer', '{}') returning id`,
    { boris: 1, vera: refused, dina: refused, nobody: refused },
  ],
  [
    'signals to somebody outside the call',
    `insert into audio_call_signals (call_id, sender_id, target_user_id, kind, payload)
     values ('${call}', '${boris}', '${dina}', 'answer', '{}')`,
    { boris: refused },
  ],
  [
    'signals in somebody else’s name',
    `insert into audio_call_signals (call_id, sender_id, target_user_id, kind, payload)
     values ('${call}', '${anna}', '${boris}', 'offer', '{}')`,
    { boris: refused, vera: refused, dina: refused },
  ],
  ['reads the server’s own notes', 'select * from private.unread', { anna: refused, nobody: refused }],
  ['reads accounts', 'select * from auth.users', { anna: refused, nobody: refused }],
  [
    'reads the changes of others',
    'select * from realtime.take_changes()',
    { anna: refused, nobody: refused },
  ],
  ['ends an account', `select private.delete_account('${boris}')`, { anna: refused, nobody: refused }],
]

let world: Awaited<ReturnType<typeof openWorld>>
beforeAll(async () => {
  world = await openWorld()
})
afterAll(() => world.close())

test.each(cases)('%s', async (_what, sql, outcomes) => {
  const found: Partial<Record<Caller, Outcome>> = {}
  for (const caller of Object.keys(outcomes) as Caller[]) found[caller] = await world.tryAs(caller, sql)
  expect(found).toEqual(outcomes)
})
