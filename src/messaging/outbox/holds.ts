/** A send that goes on for longer is told to people rather than waited for. */
const PATIENCE_MS = 15_000

export type Holds = ReturnType<typeof createHolds>

/** Keeps messages, or whole rooms, still while somebody changes or removes them: no lane begins with a held one. */
export function createHolds() {
  const held = new Set<string>()
  const active = new Map<object, { ids: readonly string[]; done: Promise<void> }>()
  let last: Promise<unknown> = Promise.resolve()

  async function settled(ids: ReadonlySet<string>) {
    const running = [...active.values()].filter((work) => work.ids.some((id) => ids.has(id)))
    let timer: ReturnType<typeof setTimeout> | undefined
    const late = new Promise<never>((_, reject) => {
      timer = setTimeout(
        () => reject(new Error('Отправка ещё выполняется. Повторите действие.')),
        PATIENCE_MS,
      )
    })
    try {
      await Promise.race([Promise.all(running.map((work) => work.done)), late])
    } finally {
      clearTimeout(timer)
    }
  }

  return {
    isHeld: (ids: readonly string[]) => ids.some((id) => held.has(id)),

    /** Work on these, as of a lane; a hold waits for its end. Its failure is the worker's own affair. */
    async working<T>(ids: readonly string[], work: () => Promise<T>): Promise<T> {
      const run = work()
      const mark = {}
      active.set(mark, { ids, done: run.then(() => {}).catch(() => {}) })
      try {
        return await run
      } finally {
        active.delete(mark)
      }
    },

    /** Whatever is being worked on together with this one. */
    workedOnWith: (id: string) => [...active.values()].flatMap(({ ids }) => (ids.includes(id) ? ids : [])),

    /** One after another, so that two changes of one message never mix. */
    hold<T>(names: readonly string[], step: () => Promise<T>): Promise<T> {
      const ids = new Set(names)
      const run = last.then(async () => {
        for (const id of ids) held.add(id)
        try {
          await settled(ids)
          return await step()
        } finally {
          for (const id of ids) held.delete(id)
        }
      })
      last = run.catch(() => {})
      return run
    },
  }
}
