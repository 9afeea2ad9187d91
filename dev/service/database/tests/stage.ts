import { afterAll, beforeAll, expect } from 'vitest'
import type { Row } from '../index.ts'
import { asCaller, type Caller, openWorld } from './world.ts'

// What a page would misread: as a missing function or table, as a refused key copy, or as a word about a call.
const MISREAD =
  /does not exist|could not find|schema cache|not found|row-level security|USER_BUSY|GROUP_CALL|NO_AVAILABLE|CALL_/i
const WORDS_FOR_PAGES =
  /^(USER_BUSY|GROUP_CALL_TOO_LARGE|NO_AVAILABLE_PARTICIPANTS|CALL_ALREADY_FINISHED|CALL_NOT_FOUND|brain_memory_\w+|Workflow (agent cannot use a declared|contains an unavailable) tool|AI agent not found)$/

export type Step = [who: Caller | 'server', sql: string]
export type Case = [what: string, steps: Step[], answer: unknown]

export const ended = 'Сессия завершена. Войдите заново.'

/** The world, on which scenes are played that leave no trace. */
export function openStage() {
  let world: Awaited<ReturnType<typeof openWorld>>
  beforeAll(async () => {
    world = await openWorld()
  })
  afterAll(() => world.close())

  /** Takes the steps one after another, answers with the last one's result or refusal, and undoes them all. */
  async function play(...steps: Step[]): Promise<unknown> {
    const undo = new Error()
    let rows: Row[] = []
    try {
      await world.database.transaction(async (query) => {
        for (const [who, sql] of steps) {
          await query(
            `reset role; set local request.jwt.claims = ''; ${who === 'server' ? '' : asCaller(who)}`,
          )
          rows = await query(sql)
        }
        throw undo
      })
    } catch (error) {
      if (error === undo) {
        const [row] = rows
        return rows.length === 1 && Object.keys(row).length === 1 ? Object.values(row)[0] : rows
      }
      const { message, code, hint } = error as { message: string; code: string; hint?: string }
      if (!WORDS_FOR_PAGES.test(message)) {
        expect(message).not.toMatch(MISREAD)
        expect(hint, message).toBe('for_people')
      }
      expect(['42501', 'P0001'], message).toContain(code)
      return message
    }
  }

  return { play, query: (sql: string) => world.query(sql) }
}
