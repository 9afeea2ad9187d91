import { FunctionsHttpError, type SupabaseClient } from '@supabase/supabase-js'
import { FOR_PEOPLE } from '../lib/refusals.ts'

/**
 * The client words every failed function call alike; what went wrong stands in the answer's body. From here on
 * each error's message is the body's `error`, a sentence for people, and its `code` the body's. The answer stays
 * readable for those who want more of it.
 */
export function withFunctionErrors<Client extends SupabaseClient>(client: Client): Client {
  const { functions } = client
  const invoke = functions.invoke.bind(functions)
  functions.invoke = async (...call: Parameters<typeof invoke>) => {
    const answer = await invoke(...call)
    if (answer.error) {
      const { message, code = '' } = await refusalIn(answer.error)
      Object.assign(answer.error, { code }, message && { message, hint: FOR_PEOPLE })
    }
    return answer
  }
  // The client makes a new object at each access.
  Object.defineProperty(client, 'functions', { value: functions })
  return client
}

type Refusal = { message?: string; code?: string }

async function refusalIn(failure: unknown): Promise<Refusal> {
  if (!(failure instanceof FunctionsHttpError)) return {}
  try {
    const answer: { error?: string | Refusal; code?: string } = await failure.context.clone().json()
    return typeof answer.error === 'object' ? answer.error : { message: answer.error, code: answer.code }
  } catch {
    return {} // not JSON: a proxy's page, or nothing at all
  }
}
