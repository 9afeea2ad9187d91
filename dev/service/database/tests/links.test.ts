/*
 * Plays the life of a device link, from offer through claim and approval to its end, as lists of
 * steps that each name who runs which SQL. The answer compared is that of the last step, or the
 * text of the error it failed with. The steps of a case share one transaction, in which the offer
 * leaves its code and request id as settings for the steps after it. So offered has to come before
 * whatever uses code or it.
 */
import { expect, test } from 'vitest'
import { type Case, openStage, type Step } from './stage.ts'
import { deviceOf, id, people, publicKey } from './world.ts'

const { play } = openStage()
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)

// Anna lets a further computer in. `code` and `it` are the offer's own, as each side would know them.
const newOne = id(41)
const secret = 'a secret of the new one'
/**
 * An SQL expression and not the code itself, so it goes into a statement without quotes. A literal
 * code handed to claim() must bring its own.
 */
const code = `current_setting('test.code')`
const it = `current_setting('test.request')::uuid`
const claim = (code: string, device = newOne) =>
  `select claim_device_link(${code}, '${device}', '${publicKey('n')}', 'Компьютер', '${secret}') ->> 'ownerHandle'`
/**
 * The true makes both settings last until the transaction ends, so the steps of other people can
 * read them too.
 */
const offered: Step = [
  'anna',
  `select set_config('test.code', offer ->> 'code', true), set_config('test.request', offer ->> 'requestId', true)
   from create_device_link() offer`,
]
const claimed: Step[] = [offered, ['nobody', claim(code)]]
const written: Step = [
  'anna',
  `insert into devices (id, user_id, name, public_key, last_seen_at)
   values ('${newOne}', '${people.anna}', 'Компьютер', '${publicKey('n')}', now())`,
]
/**
 * These arguments come back in the payload case below: 'e', 'c', 'n' and 'a' as the sealed parts,
 * 1 as the version, 3 of 4 as the keys transferred.
 */
const approve: Step = ['anna', `select approve_device_link(${it}, 'e', 'c', 'n', 'a', 1, 3, 4) ->> 'state'`]
const consume = `select consume_device_link(${it}, '${secret}') ->> 'state'`
const state: Step = ['anna', `select get_owned_device_link(${it}) ->> 'state'`]
const cancel: Step = ['anna', `select cancel_device_link(${it}) ->> 'state'`]
/**
 * now() stands still within a transaction, so the link is then exactly at its limit, and that must
 * already count as run out.
 */
const runOut: Step = ['server', 'update private.device_links set expires_at = now()']
/**
 * Gives 0 both when the row is gone and when it is marked as signed out.
 */
const signedIn: Step = [
  'server',
  `select count(*) from devices where id = '${newOne}' and signed_out_at is null`,
]

const wrongCode = 'Код не подошёл: он введён с ошибкой, устарел или уже использован.'
/**
 * The same words answer a wrong person and a wrong secret, so neither learns whether the request
 * exists.
 */
const unknown = 'Запрос на подключение не найден'
const over = 'Запрос на подключение уже завершён. Начните заново.'

// In 'gives way to the next one' the second offer is not stored in the settings, so state still
// asks about the first. The payload case takes requestId and expiresAt out because they differ
// from run to run. A computer already written is kept after a cancel if it has a session_id, hence
// 1 there and 0 in the cases before.
test.each<Case>([
  ['starts waiting', [offered, state], 'waiting'],
  ['tells the new computer whose it is', claimed, 'anna'],
  [
    'hands the sealed payload over after the approval',
    [
      ...claimed,
      approve,
      ['nobody', `select get_claimed_device_link(${it}, '${secret}') - 'requestId' - 'expiresAt'`],
    ],
    {
      state: 'approved',
      deviceId: newOne,
      deviceName: 'Компьютер',
      devicePublicKey: publicKey('n'),
      payloadEphemeralPublicKey: 'e',
      payloadCiphertext: 'c',
      payloadNonce: 'n',
      payloadAad: 'a',
      payloadVersion: 1,
      transferredKeyCount: 3,
      totalKeyCount: 4,
    },
  ],
  ['is ended by the new computer, signed in', [...claimed, approve, ['anna', consume]], 'consumed'],
  ['by nobody else', [...claimed, approve, ['boris', consume]], unknown],
  ['not before the approval', [...claimed, ['anna', consume]], over],
  [
    'not without the secret',
    [...claimed, ['nobody', `select get_claimed_device_link(${it}, 'another')`]],
    unknown,
  ],
  ['opens once', [...claimed, ['nobody', claim(code, id(42))]], wrongCode],
  [
    'not for the id of another computer',
    [offered, ['nobody', claim(code, deviceOf('boris'))]],
    'Этот компьютер не удалось подключить. Начните заново.',
  ],
  ['gives way to the next one', [...claimed, ['anna', 'select create_device_link()'], state], 'cancelled'],
  ['is approved only when claimed', [offered, approve], over],
  ['is no stranger’s business', [offered, ['boris', `select get_owned_device_link(${it})`]], unknown],
  ['reads as cancelled after ten minutes', [...claimed, runOut, state], 'cancelled'],
  ['given up, leaves no computer that would get later keys', [...claimed, written, cancel, signedIn], 0],
  [
    'nor when it ran out',
    [...claimed, written, runOut, ['server', 'select private.housekeeping()'], signedIn],
    0,
  ],
  [
    'nor when the owner wrote the new one twice',
    [
      ...claimed,
      written,
      ['anna', `update devices set last_seen_at = now() where id = '${newOne}'`],
      cancel,
      signedIn,
    ],
    0,
  ],
  [
    'leaves one alone that has signed in',
    [
      ...claimed,
      written,
      approve,
      ['server', `update devices set session_id = '${id(62)}' where id = '${newOne}'`],
      cancel,
      signedIn,
    ],
    1,
  ],
  [
    'asks on every page when a phone wants in',
    [
      ...claimed,
      ['server', `update private.device_links set purpose = 'phone'`],
      ['anna', `select pending_phone_device_logins() -> 0 ->> 'deviceName'`],
    ],
    'Компьютер',
  ],
  ['but only on one’s own', [...claimed, ['boris', 'select pending_phone_device_logins()']], []],
])('a device link %s', run)

test('a device link opens with the right code, however many wrong ones others try', async () => {
  // PL/pgSQL needs perform where a result is thrown away, and replace() changes just the first
  // select. The inner block catches each refusal; without it the first wrong code would end the
  // loop.
  const wrong: Step = [
    'nobody',
    `do $$ begin
       for attempt in 1..100 loop
         begin ${claim(`'000000000000'`).replace('select', 'perform')}; exception when raise_exception then null; end;
       end loop;
     end $$`,
  ]
  expect(await play(offered, wrong, ['nobody', claim(code)])).toBe('anna')
})
