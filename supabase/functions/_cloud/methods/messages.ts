/*
 * Reads, sends, edits, deletes and pins messages, and carries button presses between people and
 * bots. New content is checked first, then the chat is entered and the caller's right tested, and
 * then rows change. Methods that act on an existing message find it through named, within the
 * entered chat. What a person sends or edits in a bot's chat is passed on by tellBot. A press
 * becomes a cloud.callbacks row and an update for the message's sender, and callback.result later
 * reads the answer from that row.
 */
import type { Row } from '../../_platform/platform.ts'
import type { CloudMedia, CloudMessage, CloudMessageEntity, CloudReplyMarkup } from '../contract.ts'
import { entities, media, replyMarkup } from '../content.ts'
import { id, invalid, optionalId, text, time } from '../input.ts'
import { change, type MethodCall, type MethodsOf, read } from '../method.ts'
import { enter, enterAlone, need, needVoice, type Place } from '../rights.ts'
import { tell } from '../updates.ts'

const PAGE = 50
const LONGEST_TEXT = 4_096
const LONGEST_CAPTION = 1_024
const GONE = 'Этого сообщения больше нет.'

export const messages: MethodsOf<
  | 'history'
  | 'sendMessage'
  | 'sendMediaGroup'
  | 'editMessageText'
  | 'editMessageCaption'
  | 'deleteMessage'
  | 'pinChatMessage'
  | 'unpinChatMessage'
  | 'callback'
  | 'callback.result'
> = {
  history: read(async (call) => {
    // Postgres takes 'infinity' as a timestamp after all others, so one query serves the newest
    // page and the older ones.
    const before = call.params['before'] === undefined ? 'infinity' : time(call.params, 'before')
    const place = await enter(call)
    // Sorting downwards picks the 50 messages nearest to the given time; the reversal then returns
    // them oldest first. The strict comparison keeps a message at exactly that time out of the
    // next page.
    const rows = await call.query<{ message: CloudMessage }>(
      `select cloud.message_for($3, m) as message from cloud.messages m where chat_id = $1 and created_at < $2
      order by created_at desc limit ${PAGE}`,
      [place.id, before, call.me.id],
    )
    return rows.map(({ message }) => message).toReversed()
  }),

  sendMessage: change(async (call) => {
    const content = written(call)
    return send(call, { ...content, media: [] })
  }),
  sendMediaGroup: change(async (call) => {
    const content = captioned(call)
    return send(call, { ...content, media: media(call.params) })
  }),

  editMessageText: change((call) => edit(call, written(call), false)),
  editMessageCaption: change((call) => edit(call, captioned(call), true)),

  deleteMessage: change(async (call) => {
    const { place, message } = await named(call)
    // In a channel the right decides, whoever wrote the message; elsewhere people and bots delete
    // just their own.
    if (place.kind === 'channel') need(place, 'delete')
    else ownOnly(call, message)
    await call.query('delete from cloud.messages where id = $1', [message.id])
    return {}
  }),

  pinChatMessage: change((call) => pin(call, true)),
  unpinChatMessage: change((call) => pin(call, false)),

  callback: change(async (call) => {
    const data = text(call.params, 'data', 256)
    const { place, message } = await named(call)
    // In a bot's chat a press needs the same voice as writing; in other places it does not.
    if (place.kind === 'bot') needVoice(place, call.me)
    // The keyboard is a list of rows, flattened into one list of buttons. The pressed data is
    // compared with the stored message, and a message without buttons gives an empty list and so a
    // refusal.
    const buttons = message.reply_markup?.inline_keyboard?.flat() ?? []
    // a program trusts what its own buttons say
    if (message.sender_kind !== 'bot' || !buttons.some((button) => button.callback_data === data))
      throw invalid('Этой кнопки больше нет.')
    // Stored before anyone is told, because the new id is what the program answers to and what the
    // caller asks callback.result about.
    const [press] = await call.query<{ id: string }>(
      'insert into cloud.callbacks (chat_id, message_id, user_id, data) values ($1, $2, $3, $4) returning id',
      [place.id, message.id, call.me.id, data],
    )
    // Goes to the bot that wrote the message and not to place.bot_id, so buttons work outside a
    // bot's own chat too.
    await tell(call.query, message.sender_id, {
      type: 'callback',
      chat_id: place.id,
      from: call.me.id,
      callback_query_id: press.id,
      message_id: message.id,
      data,
    })
    return { callback_query_id: press.id }
  }),

  'callback.result': read(async ({ me, params, query }) => {
    // All three ids must fit, so people can read the answers to their own presses alone.
    const [press] = await query<{ text: string | null; show_alert: boolean }>(
      'select text, show_alert from cloud.callbacks where id = $1 and chat_id = $2 and user_id = $3',
      [id(params, 'callback_query_id'), id(params, 'chat_id'), me.id],
    )
    if (!press) throw invalid('Этого нажатия больше нет.')
    // A null or empty text is left out of the result.
    return { ...(press.text && { text: press.text }), show_alert: press.show_alert }
  }),
}

/**
 * An undefined markup means that none was given, which edit takes as "keep the buttons".
 */
type Content = { text: string; entities: CloudMessageEntity[]; markup: CloudReplyMarkup | undefined }
type Stored = Row & {
  id: string
  sender_kind: 'user' | 'bot'
  sender_id: string
  media: CloudMedia[]
  reply_markup: CloudReplyMarkup | null
}

function written(call: MethodCall): Content {
  const content = contentOf(call, 'text', LONGEST_TEXT)
  // Blanks are trimmed for this test alone; the text is stored as typed, since its entities were
  // read against that value.
  if (!content.text.trim()) throw invalid('Сообщение пустое.')
  return content
}

/**
 * Unlike written, it does not refuse a blank caption.
 */
const captioned = (call: MethodCall) => contentOf(call, 'caption', LONGEST_CAPTION)

function contentOf({ me, params }: MethodCall, name: 'text' | 'caption', most: number): Content {
  const value = text(params, name, most)
  return {
    text: value,
    entities: entities(params, value),
    // only programs make buttons
    markup: me.kind === 'bot' ? replyMarkup(params) : undefined,
  }
}

async function send(call: MethodCall, { text, entities, media, markup }: Content & { media: CloudMedia[] }) {
  const { me, params, query } = call
  const reply = optionalId(params, 'reply_to_message_id')
  const place = await enterAlone(call)
  needVoice(place, me)
  // Called for its refusal: a reply must point at a message in this same chat.
  if (reply) await stored(call, place, reply)
  // The insert also returns the message as message_for renders it for the place's bot, which saves
  // a second read. Empty buttons, {}, are stored as null.
  const [message] = await query<{ id: string; for_bot: CloudMessage }>(
    `insert into cloud.messages as m
      (chat_id, sender_kind, sender_id, text, entities, media, reply_markup, reply_to_message_id)
    values ($1, $2, $3, $4, $5::text::jsonb, $6::text::jsonb, nullif($7::text::jsonb, '{}'), $8)
    returning id, cloud.message_for($9, m) as for_bot`,
    [
      place.id,
      me.kind,
      me.id,
      text,
      JSON.stringify(entities),
      JSON.stringify(media),
      markup && JSON.stringify(markup),
      reply,
      place.bot_id,
    ],
  )
  // Has to follow the insert, as the links need the message id.
  if (media.length) await attach(call, message.id, media)
  // Messages from bots skip this, so a program is not told of what it sent itself.
  if (me.kind === 'user') {
    // whoever writes has read what stands above
    await query('select cloud.mark_read($1, $2)', [place.id, me.id])
    await tellBot(call, place, 'message', message.for_bot)
  }
  return { message_id: message.id }
}

/** Only one's own uploads, or a guessed id would open somebody else's file. */
async function attach({ me, query }: MethodCall, message: string, media: CloudMedia[]) {
  // Repeats are removed so that the counts can be compared: one file used twice needs one row.
  const files = [...new Set(media.map(({ file_id }) => file_id))]
  const attached = await query(
    `insert into cloud.file_uses (file_id, message_id) select id, $2 from cloud.files
    where id = any ($1) and byte_size is not null and owner_kind = $3 and owner_id = $4 returning 1`,
    [files, message, me.kind, me.id],
  )
  // Fewer rows than files means that some id is unknown, has no byte_size or belongs to somebody
  // else. The links matter because readableFile opens a file to whoever may read a message linked
  // to it.
  if (attached.length < files.length) throw invalid('Файл не найден. Приложите его ещё раз.')
}

async function edit(call: MethodCall, { text, entities, markup }: Content, isCaption: boolean) {
  const { me, query } = call
  const { place, message } = await named(call)
  // A channel's right covers anybody's messages; elsewhere the caller needs a voice and must be
  // the sender.
  if (place.kind === 'channel') need(place, 'edit')
  else {
    needVoice(place, me)
    ownOnly(call, message)
  }
  // The length test is evaluated first. With two attachments it is true, so editMessageText, which
  // passes false, is refused.
  if (message.media.length > 0 !== isCaption)
    throw invalid(
      isCaption ? 'У этого сообщения нет вложений.' : 'У этого сообщения меняется только подпись.',
    )
  // Missing markup is null here and coalesce keeps the stored buttons; {} replaces them and nullif
  // turns it into null, which removes them. People send no markup, so their edits leave buttons
  // alone.
  const [edited] = await query<{ for_bot: CloudMessage }>(
    `update cloud.messages m set text = $2, entities = $3::text::jsonb, edited_at = clock_timestamp(),
      reply_markup = nullif(coalesce($4::text::jsonb, reply_markup), '{}')
    where id = $1 returning cloud.message_for($5, m) as for_bot`,
    [message.id, text, JSON.stringify(entities), markup && JSON.stringify(markup), place.bot_id],
  )
  if (me.kind === 'user') await tellBot(call, place, 'edited', edited.for_bot)
  return { message_id: message.id }
}

async function pin(call: MethodCall, pinned: boolean) {
  const { place, message } = await named(call)
  need(place, 'edit')
  // Sets the flag instead of flipping it, so pinning twice leaves the message pinned.
  await call.query('update cloud.messages set pinned = $2 where id = $1', [message.id, pinned])
  return {}
}

async function tellBot(
  { me, query }: MethodCall,
  { id, bot_id }: Place,
  type: 'message' | 'edited',
  message: CloudMessage,
) {
  // Places without a bot are passed over silently.
  if (bot_id) await tell(query, bot_id, { type, chat_id: id, from: me.id, message })
}

/**
 * Hands back place and message together and checks no right beyond entering, so each caller has to
 * do that before it changes anything.
 */
async function named(call: MethodCall) {
  const message = id(call.params, 'message_id')
  const place = await enterAlone(call)
  return { place, message: await stored(call, place, message) }
}

async function stored({ query }: MethodCall, place: Place, message: string): Promise<Stored> {
  // The chat condition keeps rights checked in one chat from being used on a message of another.
  const [found] = await query<Stored>(
    'select id, sender_kind, sender_id, media, reply_markup from cloud.messages where id = $1 and chat_id = $2',
    [message, place.id],
  )
  if (!found) throw invalid(GONE)
  return found
}

function ownOnly({ me }: MethodCall, { sender_id }: Stored) {
  if (sender_id !== me.id) throw invalid('Менять можно только свои сообщения.')
}
