/*
 * Lets people list, connect and disconnect model endpoints of their own. `connect` goes from cheap
 * to costly: it checks the fields, then the number of rows, and only then tries the endpoint with
 * the key, so a row is written only for an endpoint that has passed. The key is sealed before it
 * is stored, and each query is bound to the caller's id.
 */
import { forCallers, Refusal, tellingRefusals, text } from '../_platform/function.ts'
import type { Caller, Call } from '../_platform/function.ts'
import { countTrial } from '../_services/rights.ts'
import { tryEndpoint } from './trial.ts'

type Action = (call: Call & { caller: Caller }) => Promise<object>

const MOST = 10
/**
 * What the page gets to see of a row. `sealed` is left out, and has to stay out, as both `list`
 * and `connect` answer with these columns.
 */
const columns = 'id, display_name, base_url, model_id, created_at, updated_at'

const actions: Record<string, Action> = {
  async list({ caller, platform }) {
    const connections = await platform.query(
      `select ${columns} from private.ai_provider_connections where user_id = $1 order by created_at`,
      [caller.id],
    )
    return { connections }
  },

  async connect({ body, caller, platform }) {
    // The length is measured after trimming, so spaces around a value don't count against it.
    const named = (name: string, most: number) => {
      const value = text(body, name).trim()
      if (!value || value.length > most) throw new Refusal(400, 'Запрос неполный.')
      return value
    }
    const baseUrl = named('baseUrl', 2000).replace(/\/+$/, '')
    // Besides asking for https, the pattern turns away spaces, "@", "?" and "#", so no sign-in
    // data or query can hide in the address. With the setting it is enough that the address
    // parses.
    const isSecure = /^https:\/\/[^\s@?#]+$/i.test(baseUrl) || !!platform.setting('TALVEK_LOCAL_ADDRESSES')
    if (!isSecure || !URL.canParse(baseUrl)) throw new Refusal(400, 'PROVIDER_URL_INVALID')
    const [displayName, modelId] = [named('displayName', 80), named('modelId', 200)]
    // whoever heard nothing of their first try means the same one
    const [{ count, known }] = await platform.query<{ count: number; known: string | null }>(
      `select count(*)::int, min(id::text) filter (where (display_name, base_url, model_id) = ($2, $3, $4)) as known
      from private.ai_provider_connections where user_id = $1`,
      [caller.id, displayName, baseUrl, modelId],
    )
    // `count` takes in all of the caller's rows, `known` only one with the same name, address and
    // model. With ten rows a repeated connection still passes, as it adds none; an eleventh
    // doesn't.
    if (count >= MOST && !known) throw new Refusal(400, `Можно подключить не больше ${MOST} моделей.`)
    const apiKey = named('apiKey', 4000)
    await countTrial(platform, caller.id)
    await tryEndpoint(platform, { baseUrl, modelId, apiKey })
    // With `known` null a fresh id is made and the row inserted. Otherwise the id collides on
    // purpose, and just the key and `updated_at` change.
    const [connection] = await platform.query(
      `insert into private.ai_provider_connections (id, user_id, display_name, base_url, model_id, sealed)
      values (coalesce($6::uuid, gen_random_uuid()), $1, $2, $3, $4, $5)
      on conflict (id) do update set sealed = excluded.sealed, updated_at = now() returning ${columns}`,
      [caller.id, displayName, baseUrl, modelId, await platform.vault.seal(apiKey), known],
    )
    return { connection }
  },

  /** The key goes with the row. */
  async disconnect({ body, caller, platform }) {
    // The id is compared as text, so a malformed one matches nothing instead of failing the cast.
    // The answer is the same whether or not a row was there.
    await platform.query('delete from private.ai_provider_connections where id::text = $1 and user_id = $2', [
      text(body, 'connectionId'),
      caller.id,
    ])
    return { ok: true }
  },
}

/** Model endpoints of people's own. */
export default forCallers(
  tellingRefusals(async (call) => {
    const name = text(call.body, 'action')
    const action = Object.hasOwn(actions, name) ? actions[name] : undefined
    if (!action) throw new Refusal(400, 'Запрос неполный.')
    return action(call)
  }),
)
