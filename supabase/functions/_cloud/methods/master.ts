/*
 * Runs the dialogue that makes a bot, kept in the caller's cloud.dialogs row as a step, a draft
 * and a version. /newbot leads to name, a valid title to username, a free username to confirm, and
 * confirm creates the bot and returns to menu. Text answers and confirm must carry the version
 * last seen; each move raises it by one, so an answer from an outdated window is refused as STALE.
 */
import { Refusal } from '../../_platform/function.ts'
import type { BotMasterCommand, BotMasterState } from '../contract.ts'
import { oneOf, text, whole } from '../input.ts'
import { change, type MethodCall, type MethodsOf, read } from '../method.ts'
import { refuseTaken, title, username } from '../names.ts'
import { createBot } from './bots.ts'

type Step = BotMasterState['step']
type Draft = Partial<BotMasterState['draft']>
/**
 * The draft fills up along the way: empty in the menu, a name at the username step, both fields at
 * confirm.
 */
type State = { step: Step; version: number; draft: Draft }

/**
 * Reported by master.get while the user has no row yet, and the lowest version that current
 * accepts.
 */
const FIRST_VERSION = 1

const leadsTo: Record<BotMasterCommand, Step> = {
  '/newbot': 'name',
  '/mybots': 'bots',
  '/start': 'menu',
  '/help': 'menu',
  '/cancel': 'menu',
}
/**
 * confirm stays out of leadsTo because it creates a bot before it moves on.
 */
const commands = [...(Object.keys(leadsTo) as BotMasterCommand[]), 'confirm'] as const

/** The dialogue in which people make a bot. It goes on at whichever computer they answer. */
export const master: MethodsOf<'master.get' | 'master.action'> = {
  'master.get': read(async ({ me, query }) => {
    const [state] = await query<State>('select step, version, draft from cloud.dialogs where user_id = $1', [
      me.id,
    ])
    const { step, version, draft }: State = state ?? { step: 'menu', version: FIRST_VERSION, draft: {} }
    return { step, version, draft: { name: draft.name ?? '', username: draft.username ?? '' } }
  }),

  'master.action': change(async (call) => {
    const { params } = call
    if (params['command'] === undefined) {
      const answer = text(params, 'text', 200)
      const { step, draft } = await current(call)
      // The name step starts a fresh draft, while the username step spreads the old one, since
      // moveTo replaces the whole draft and the name would be lost.
      if (step === 'name') await moveTo(call, 'username', { name: title({ answer }, 'answer') })
      else if (step === 'username') {
        const name = username({ username: answer }, 'bot')
        // Reserves nothing: the name can still go to somebody else before confirm.
        await refuseTaken(call.query, name)
        await moveTo(call, 'confirm', { ...draft, username: name })
      } else throw stale()
      return {}
    }
    const command = oneOf(params, 'command', commands)
    if (command !== 'confirm') {
      // moveTo is a plain update and would change nothing without a row. Commands need no version,
      // work from any step and clear the draft.
      await call.query('insert into cloud.dialogs (user_id) values ($1) on conflict do nothing', [call.me.id])
      await moveTo(call, leadsTo[command])
      return {}
    }
    const { step, draft } = await current(call)
    if (step !== 'confirm') throw stale()
    // The cast holds because confirm is reached from the username step, which stores both fields.
    const created = await createBot(call, draft as BotMasterState['draft'])
    await moveTo(call, 'menu')
    return created
  }),
}

/** The state that the caller answers to: on another computer it may have gone on. */
async function current({ me, params, query }: MethodCall) {
  // The upper bound is the largest value of a four-byte Postgres integer.
  const version = whole(params, 'version', FIRST_VERSION, 2 ** 31 - 1)
  const [state] = await query<State>(
    'select step, version, draft from cloud.dialogs where user_id = $1 for update',
    [me.id],
  )
  // With no row the version is undefined and counts as stale too. If a window holds 3 and another
  // has moved on to 4, the first is refused; the row lock makes simultaneous answers take turns.
  if (state?.version !== version) throw stale()
  return state
}

const moveTo = ({ me, query }: MethodCall, step: Step, draft: Draft = {}) =>
  query(
    'update cloud.dialogs set step = $2, draft = $3::text::jsonb, version = version + 1 where user_id = $1',
    [me.id, step, JSON.stringify(draft)],
  )

const stale = () => new Refusal(409, 'Создание бота уже продолжено в другом окне.', 'STALE')
