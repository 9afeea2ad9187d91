/*
 * Answers a caller's request by running the handler that `action` in the body names. Handlers that
 * touch stored servers go through `createServers`, bound to the caller's id. Running a command
 * takes two requests: `prepare` stores the command with the server as shown and returns a token,
 * and `execute` trades that token for the stored wish and passes it to `carryOut`.
 */
import { type Call, type Caller, forCallers, Refusal, tellingRefusals, text } from '../_platform/function.ts'
import { createErrands } from '../_services/errands.ts'
import { countTrial, proposalOf } from '../_services/rights.ts'
import { readFingerprint } from '../_services/ssh/client.ts'
import { rate } from '../_services/ssh/risk.ts'
import { addressIn, told } from './input.ts'
import { carryOut, type Command } from './run.ts'
import { createServers } from './servers.ts'

type Action = (call: Call & { caller: Caller }) => Promise<object>

/**
 * An empty string, `null` or 0 counts as absent, just like a missing field.
 */
const optional = (body: Call['body'], name: string) => (body[name] ? text(body, name) : undefined)

const actions: Record<string, Action> = {
  async list({ body, caller, platform }) {
    const connections = await createServers(platform, caller.id).list(optional(body, 'projectId'))
    return { connections }
  },

  async fingerprint({ body, caller, platform }) {
    // Counted before the server is contacted: if this rejects, no connection is opened.
    await countTrial(platform, caller.id)
    const address = addressIn(body)
    return { ...address, fingerprint: await readFingerprint(platform, address).catch(told) }
  },

  async save({ body, caller, platform }) {
    await countTrial(platform, caller.id)
    return { connection: await createServers(platform, caller.id).save(body) }
  },

  async delete({ body, caller, platform }) {
    await createServers(platform, caller.id).remove(text(body, 'connectionId'))
    return { ok: true }
  },

  async prepare({ body, caller, platform }) {
    const command = text(body, 'command').trim()
    // Measured after trimming: 8000 characters pass, 8001 do not.
    if (!command || command.length > 8000) throw new Refusal(400, 'Команда пустая или слишком длинная.')
    const room = optional(body, 'conversationId')
    // Only `connection` is taken, so the credentials that `toUse` also returns stay out of the
    // stored wish.
    const { connection } = await createServers(platform, caller.id).toUse(text(body, 'connectionId'), room)
    const wish: Command = { at: connection, room, command }
    const proposal = await proposalOf(platform, caller.id, body['taskId'])
    const confirmationToken = await createErrands(platform).keep(caller.id, 'command', wish, proposal)
    return { confirmationToken, command, ...rate(command), connection }
  },

  // The command comes from the stored wish, not from this request, so what runs is what `prepare`
  // showed. `carryOut` calls `toUse` again, because rights may have changed in between.
  execute: ({ body, caller, platform }) =>
    createErrands(platform).run(text(body, 'confirmationToken'), caller.id, 'command', (wish: Command) =>
      carryOut(platform, caller.id, wish),
    ),
}

/** People's own servers: a command runs there after somebody has read it. */
export default forCallers(
  tellingRefusals(async (call) => {
    // Only own keys count: a name such as `constructor` is inherited by every plain object and
    // would otherwise be found in `actions`.
    const name = text(call.body, 'action')
    if (!Object.hasOwn(actions, name)) throw new Refusal(400, 'Запрос неполный.')
    return actions[name](call)
  }),
)
