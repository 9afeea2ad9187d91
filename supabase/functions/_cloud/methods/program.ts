/*
 * Serves what a bot's program asks about itself and the chats it works in, with the caller's id
 * taken as the bot's. An answer to a button press is written into the cloud.callbacks row that
 * callback in messages.ts made, where callback.result finds it.
 */
import type { BotMethods } from '../contract.ts'
import { flag, id, invalid, text } from '../input.ts'
import { type BotMethodsOf, change, read } from '../method.ts'
import { enter, needVoice } from '../rights.ts'

/** What only bots' own programs ask for. */
export const program: BotMethodsOf<'me' | 'callback.answer' | 'activity'> = {
  me: read(async ({ me, query }) => {
    const [bot] = await query<BotMethods['me']['result']>(
      'select id, name, username, description, commands from cloud.bots where id = $1',
      [me.id],
    )
    return bot
  }),

  'callback.answer': change(async ({ me, params, query }) => {
    // Left out, the flag counts as false.
    const alert = params['show_alert'] !== undefined && flag(params, 'show_alert')
    // A bot may answer presses in its own chat or on a message it sent, which covers buttons
    // elsewhere. Answering again overwrites the earlier answer.
    const [press] = await query(
      `update cloud.callbacks p set text = $3, show_alert = $4 from cloud.chats c
      where p.id = $1 and c.id = p.chat_id and (c.bot_id = $2
        or exists (select from cloud.messages m where m.id = p.message_id and m.sender_id = $2))
      returning p.id`,
      [id(params, 'callback_query_id'), me.id, text(params, 'text', 1_024), alert],
    )
    if (!press) throw invalid('Этого нажатия больше нет.')
    return {}
  }),

  activity: change(async (call) => {
    const kind = text(call.params, 'kind', 32)
    const place = await enter(call)
    needVoice(place, call.me)
    // The end time is stored with the activity, so nothing has to clear it; longer work must
    // repeat the call within ten seconds.
    await call.query(
      `update cloud.chats set activity = $2, activity_until = now() + interval '10 seconds' where id = $1`,
      [place.id, kind],
    )
    return {}
  }),
}
