/*
 * Checks the rules for stored files on their database records alone; no bytes are sent. Small
 * builders make the steps: begin and photo record a file, send and unsend show it in a message and
 * take it away, older moves its age. Each case then ends in one question: whether the upload may
 * begin, who may read, or how many files went. The answers of readers, remove and sweep cover the
 * whole table of files, so a case should begin just one.
 */
import { expect, test } from 'vitest'
import { type Case, openStage, type Step } from './stage.ts'
import { direct, group, id, people, type Person, said } from './world.ts'

const { play } = openStage()
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)
const { anna } = people

/**
 * The path that begin() records and the one that send puts into its message must be the same, or
 * the file would not count as shown.
 */
const attachment = (chat: string, message: string) => `${chat}/${message}`
const groupPhoto = `groups/${group}/${id(70)}.jpg`
const ownPhoto = `profiles/${anna}/${id(70)}.jpg`

/** Answers whether parts that lie there already are of no use. */
const begin = (who: Person, chat: string, message: string, bytes = 100): Step => [
  'server',
  `select private.begin_upload('${people[who]}', '${attachment(chat, message)}', 'attachment', '${chat}', '${message}',
    '', 'application/octet-stream', ${bytes}, 50)`,
]
/**
 * Any path other than ownPhoto is taken for the group's: ownPhoto gives 'profile-avatar' and no
 * chat, groupPhoto gives 'group-avatar' and the group.
 */
const photo = (who: Person, path: string): Step => [
  'server',
  `select private.begin_upload('${people[who]}', '${path}', '${path === ownPhoto ? 'profile' : 'group'}-avatar',
    ${path === ownPhoto ? 'null' : `'${group}'`}, null, '', 'image/jpeg', 100, 100)`,
]
const uploaded: Step = ['server', 'update private.media_objects set ready = true']
/**
 * Pairs each profile with each file, so a second file would repeat the handles. Sorting makes the
 * answer stable, and coalesce turns nobody into '' instead of null.
 */
const readers: Step = [
  'server',
  `select coalesce(string_agg(handle, ' ' order by handle), '') from profiles p, private.media_objects file
   where private.may_download(p.id, file)`,
]
/**
 * Asks for all paths there are. A file this person may not delete raises no error; it is just
 * missing from the count.
 */
const remove = (who: Person): Step => [
  'server',
  `select count(*) from private.delete_media('${people[who]}', array(select path from private.media_objects))`,
]
const sweep: Step = ['server', 'select count(*) from private.sweep_media()']
/**
 * Moves the creation back instead of waiting, so it has to come after the file is begun and before
 * the sweep.
 */
const older = (days: number): Step => [
  'server',
  `update private.media_objects set created_at = now() - interval '${days} days'`,
]
const send: Step = [
  'anna',
  `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad, attachment_path,
     attachment_nonce, attachment_aad) values ('${id(30)}', '${direct}', '${anna}', 'image', 'c', 'n', 'a',
     '${attachment(direct, id(30))}', 'n', 'a')`,
]
const unsend: Step = ['anna', `delete from messages where id = '${id(30)}'`]

// False means that an upload can start or go on, as with 100 bytes twice; 100 and then 99 gives
// true, since the old parts do not fit the new size. A message already sent closes its path even
// though no upload was begun for it here.
test.each<Case>([
  ['a member begins one', [begin('anna', direct, id(30))], false],
  ['goes on with it', [begin('anna', direct, id(30)), begin('anna', direct, id(30))], false],
  ['starts anew with another size', [begin('anna', direct, id(30)), begin('anna', direct, id(30), 99)], true],
  ['strangers begin none', [begin('dina', direct, id(30))], 'Чат не найден'],
  [
    'nobody takes over another’s',
    [begin('anna', direct, id(30)), begin('boris', direct, id(30))],
    'Этот файл уже отправлен',
  ],
  ['nobody changes what was sent', [begin('anna', direct, said.anna)], 'Этот файл уже отправлен'],
  ['any member brings a photo for the group', [photo('vera', groupPhoto)], false],
])('uploads: %s', run)

// In the case of the other chat the file belongs to the group but the message with its id to the
// direct chat. Boris is in both and still may not read it: id and chat have to match together.
test.each<Case>([
  ['nobody before it is there', [begin('anna', direct, id(30)), readers], ''],
  ['its sender before the message is', [begin('anna', direct, id(30)), uploaded, readers], 'anna'],
  ['whoever sees the message', [begin('anna', direct, id(30)), uploaded, send, readers], 'anna boris'],
  [
    'its sender alone when a message of another chat bears its name',
    [
      begin('anna', group, id(30)),
      uploaded,
      [
        'anna',
        `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad)
        values ('${id(30)}', '${direct}', '${anna}', 'text', 'c', 'n', 'a')`,
      ],
      readers,
    ],
    'anna',
  ],
  ['everybody, a profile’s photo', [photo('anna', ownPhoto), uploaded, readers], 'anna boris dina gleb vera'],
  ['members, a group’s photo', [photo('anna', groupPhoto), uploaded, readers], 'anna boris vera'],
])('who reads a file: %s', run)

// Sweeping goes by whether a file was ever shown. Once shown and then dropped, it goes at once,
// with no older() step. Never shown, an attachment is still there after 29 days and gone after 31,
// while a photo is gone after 2.
test.each<Case>([
  ['a shown file stays', [begin('anna', direct, id(30)), send, remove('anna')], 0],
  ['one no longer shown goes', [begin('anna', direct, id(30)), send, unsend, remove('anna')], 1],
  ['by the other side too', [begin('anna', direct, id(30)), remove('boris')], 1],
  ['not by strangers', [begin('anna', direct, id(30)), remove('dina')], 0],
  ['in a group by its managers', [begin('vera', group, id(30)), remove('boris')], 1],
  ['not by members', [begin('anna', group, id(30)), remove('vera')], 0],
  [
    'a photo in use stays',
    [
      photo('anna', ownPhoto),
      ['anna', `update profiles set avatar_path = '${ownPhoto}' where id = '${anna}'`],
      remove('anna'),
    ],
    0,
  ],
  ['sweeping takes what was shown once', [begin('anna', direct, id(30)), send, unsend, sweep], 1],
  [
    'and what a deleted chat held',
    [
      begin('anna', direct, id(30)),
      send,
      ['boris', `delete from conversations where id = '${direct}'`],
      sweep,
    ],
    1,
  ],
  ['an unsent message keeps its file for a month', [begin('anna', direct, id(30)), older(29), sweep], 0],
  ['no longer', [begin('anna', direct, id(30)), older(31), sweep], 1],
  ['an unused photo for a day', [photo('anna', ownPhoto), older(2), sweep], 1],
  [
    'a replaced photo at once',
    [
      photo('boris', groupPhoto),
      ['boris', `update conversations set avatar_path = '${groupPhoto}' where id = '${group}'`],
      ['boris', `update conversations set avatar_path = null where id = '${group}'`],
      sweep,
    ],
    1,
  ],
])('deleting files: %s', run)
