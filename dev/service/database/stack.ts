// oxlint-disable no-underscore-dangle -- the engine's own names
import type { PGlite } from '@electric-sql/pglite'

type Engine = { _PostgresMainLoopOnce: () => void; ___stack_pointer: WebAssembly.Global<'i32'> }

/** Postgres' own errors leave the engine as an exit status, anything else is a crash. */
const isCrash = (error: unknown) => (error as { status?: number }).status === undefined

/**
 * Each error leaves its part of the engine's stack behind: after ten thousand refused queries nothing would be left of
 * it, and the engine would write over its own memory. And a crash would go unmentioned, with its transaction still
 * open for the next caller.
 */
export function guardStack(postgres: PGlite) {
  const engine = postgres.Module as unknown as Engine
  const work = engine._PostgresMainLoopOnce
  const run = postgres.execProtocolRawSync.bind(postgres)
  let crash: unknown

  engine._PostgresMainLoopOnce = () => {
    const stack = engine.___stack_pointer.value
    try {
      work()
    } catch (error) {
      engine.___stack_pointer.value = stack
      if (isCrash(error)) crash = error
      throw error
    }
  }
  postgres.execProtocolRawSync = (message) => {
    const answer = crash ? undefined : run(message)
    if (crash) throw new Error('The database has crashed: start the service again.', { cause: crash })
    return answer!
  }
}

const MOST_BRACKETS = 1_000

/** Whatever is nested some thousand times takes more stack than the engine has, and people may send what they like. */
export function refuseNesting(texts: unknown[]) {
  for (const text of texts) {
    if (typeof text !== 'string' || text.length < MOST_BRACKETS) continue
    if ((text.match(/[[({]/g)?.length ?? 0) > MOST_BRACKETS) {
      throw Object.assign(new Error('Запрос слишком сложный.'), { code: '54001' })
    }
  }
}
