/*
 * Runs one of `methods` for a signed-in person, picked by the name in the JSON body. Those that
 * change nothing run at once on the platform's own query. The others go through `once` with an
 * idempotency key, and must use the query that it hands them.
 */
import { createAccounts } from '../_platform/accounts.ts'
import { identify } from '../_platform/function.ts'
import { inEnvelope } from '../_cloud/envelope.ts'
import { id, invalid, isInput } from '../_cloud/input.ts'
import { methods } from '../_cloud/methods/index.ts'
import { once } from '../_cloud/once.ts'
import { reachingBots } from '../_cloud/updates.ts'

/** Everything that people do with bots and channels: one method, by its name. */
export default inEnvelope(
  async (request, platform) => {
    // Kept as text because `once` gets the body just as it came. An empty one parses as {} and is
    // refused below for want of a method.
    const body = await request.text()
    const asked: unknown = JSON.parse(body || '{}')
    const caller = await identify({ platform, accounts: createAccounts(platform) }, request)
    if (!isInput(asked)) throw invalid()
    const { method: name, params = {} } = asked
    if (typeof name !== 'string' || !Object.hasOwn(methods, name) || !isInput(params)) throw invalid()
    const method = methods[name as keyof typeof methods]
    const me = { kind: 'user' as const, id: caller.id }
    if (!method.changes) return method.run({ me, params, platform, query: platform.query })
    const key = id({ key: request.headers.get('idempotency-key') }, 'key')
    return once(reachingBots(platform), { user: caller.id, method: name, key, body }, (query) =>
      method.run({ me, params, platform, query }),
    )
  },
  { trueStatus: false },
)
