// Screens keep a verb for good and may call it at any moment; who answers is settled at each call. What verbs there
// are is told by the modules of the session, whose code isn't there until somebody has signed in: so no name is
// written here.
export function createVerbs<Actions extends object>(
  answering: () => Actions | Promise<Actions> | null,
): Actions {
  const verb =
    (name: keyof Actions) =>
    (...values: unknown[]): unknown => {
      const call = (actions: Actions): unknown =>
        (actions[name] as (...values: unknown[]) => unknown)(...values)
      const actions = answering()
      if (!actions) return heard(Promise.reject(new Error('Сессия не найдена')))
      return actions instanceof Promise ? heard(actions.then(call)) : call(actions)
    }
  const known = new Map<keyof Actions, unknown>()
  return new Proxy({} as Actions, {
    get(_, name) {
      if (typeof name === 'symbol' || name === 'then') return undefined // or an `await` would take it for a promise
      const key = name as keyof Actions
      if (!known.has(key)) known.set(key, verb(key))
      return known.get(key)
    },
  })
}

/** Whoever waits for the answer hears a refusal; nobody else is bothered. */
function heard<T>(answer: Promise<T>) {
  answer.catch(() => {})
  return answer
}
