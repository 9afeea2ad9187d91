import { FunctionsHttpError, type SupabaseClient } from '@supabase/supabase-js'

/**
 * The client words every failed function call alike; what went wrong stands in the answer's body. From here on
 * each error's message is the body's `error`. The answer stays readable for those who want more of it.
 */
export function withFunctionErrors<Client extends SupabaseClient>(client: Client): Client {
  const { functions } = client
  const invoke = functions.invoke.bind(functions)
  functions.invoke = async (...call: Parameters<typeof invoke>) => {
    const answer = await invoke(...call)
    if (answer.error instanceof FunctionsHttpError) {
      const text = await errorText(answer.error.context)
      if (text) answer.error.message = text
    }
    return answer
  }
  // The client makes a new object at each access.
  Object.defineProperty(client, 'functions', { value: functions })
  return client
}

async function errorText(answer: Response): Promise<string | undefined> {
  try {
    const { error }: { error?: string | { message?: string } } = await answer.clone().json()
    return typeof error === 'string' ? error : error?.message
  } catch {
    return undefined // not JSON: a proxy's page, or nothing at all
  }
}
