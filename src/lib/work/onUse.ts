/** Verbs whose code comes with the first use of one. All of them are named, or the compiler says which isn't. */
export function onUse<Verbs extends { [Name in keyof Verbs]: (...values: never[]) => Promise<unknown> }>(
  names: Record<keyof Verbs, true>,
  load: () => Promise<Verbs>,
): Verbs {
  let loaded: Promise<Verbs> | undefined
  const verbs = () =>
    (loaded ??= load().catch((error: unknown) => {
      loaded = undefined // the next use tries again
      throw error
    }))
  const verb = (name: keyof Verbs) => [name, async (...values: never[]) => (await verbs())[name](...values)]
  return Object.fromEntries((Object.keys(names) as (keyof Verbs)[]).map(verb)) as Verbs
}
