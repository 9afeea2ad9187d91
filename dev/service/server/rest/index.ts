/*
 * Answers HTTP requests to tables and functions by running SQL under the caller's rights. The
 * catalog is read once at the start and shared by both routes. Each route hands `answer` a
 * builder; `answer` identifies the caller, gathers the demand, runs the built statement and turns
 * Postgres's JSON text, or its error, into a response.
 */
import { Hono } from 'hono'
import type { Database, Row } from '../../database/index.ts'
import type { Callers } from '../callers.ts'
import { asCaller, isEndedSession } from '../sql.ts'
import { readCatalog } from './catalog.ts'
import { restError } from './errors.ts'
import { type Demand, NOT_ONE_ROW, routineStatement, tableStatement } from './statements.ts'

/** Tables and functions over HTTP, each request under its caller's own rights. */
export async function createRest({ database, callers }: { database: Database; callers: Callers }) {
  const catalog = await readCatalog(database)
  const rest = new Hono()

  rest.all('/rpc/:name', async (context) => {
    const name = context.req.param('name')
    const routine = catalog.routines.get(name)
    if (!routine)
      return refuse(404, 'PGRST202', `Could not find the function public.${name} in the schema cache`)
    return answer(context.req.raw, (demand) => routineStatement(name, routine, demand), routine.answers)
  })

  rest.all('/:table', (context) => {
    const table = context.req.param('table')
    return answer(context.req.raw, (demand) => tableStatement(table, demand, catalog))
  })

  // The statement comes as a function so that it is built inside the `try`: a `BadRequest` thrown
  // while building becomes a response just like an error of Postgres. `routine` is left out for
  // tables, which is how a POST to a table gets 201 and a function with a result 200.
  async function answer(request: Request, statement: (demand: Demand) => string, routine?: string) {
    const caller = await callers.identify(request)
    if (!caller) return signInAgain()
    try {
      const demand = {
        method: request.method,
        parameters: new URL(request.url).searchParams,
        body: request.method === 'GET' || request.method === 'HEAD' ? '' : await request.text(),
        single: request.headers.get('accept')?.includes('vnd.pgrst.object') ?? false,
        prefer: new Set(request.headers.get('prefer')?.split(/\s*,\s*/)),
      }
      // `set_config` with `true` lasts until the transaction ends, so the role and the statement
      // go out in one text.
      const [row] = await database.query<Row & { body?: string }>(`${asCaller(caller)} ${statement(demand)}`)
      // a statement that answers nothing leaves no row, or one of a function without a result
      if (routine === 'nothing' || row?.body === undefined) {
        return new Response(null, { status: request.method === 'POST' && !routine ? 201 : 204 })
      }
      const status = request.method === 'POST' && !routine ? 201 : 200
      return new Response(row.body, { status, headers: { 'Content-Type': 'application/json' } })
    } catch (error) {
      if (isEndedSession(error)) return signInAgain()
      // Checked before `restError`, which would see a failed cast and make it a 400. The quote
      // belongs to Postgres's message, as in `"PGRST116 3"`.
      if (error instanceof Error && error.message.includes(`"${NOT_ONE_ROW}`)) {
        return refuse(406, NOT_ONE_ROW, 'Exactly one row was asked for.')
      }
      const { status, body } = restError(error, caller.role !== 'anon')
      return Response.json(body, { status })
    }
  }

  return rest
}

const signInAgain = () => refuse(401, 'PGRST301', 'Сессия закончилась. Войдите ещё раз.', 'for_people')

const refuse = (status: number, code: string, message: string, hint: string | null = null) =>
  Response.json({ code, message, details: null, hint }, { status })
