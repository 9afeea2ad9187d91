import { type Account, AccountFailure, createAccounts } from './accounts.ts'
import type { EdgeFunction, Platform } from './platform.ts'

export type Body = Record<string, unknown>
export type Caller = Account & { session: string }

export type Call = {
  body: Body
  platform: Platform
  accounts: ReturnType<typeof createAccounts>
}

/** A failure that people or the page understand: it goes out as it stands. */
export class Refusal extends Error {
  readonly status: number
  readonly code: string | undefined

  constructor(status: number, message: string, code?: string) {
    super(message)
    this.status = status
    this.code = code
  }
}

/** The runtime of hosted projects, where each function is a program of its own. */
const { Deno: deno } = globalThis as {
  Deno?: {
    serve: (run: (request: Request) => Promise<Response>) => void
    env: { get: (name: string) => string | undefined }
  }
}

const SIGN_IN = 'Сессия закончилась. Войдите ещё раз.'

/** A function for people who are signed in. */
export const forCallers = (run: (call: Call & { caller: Caller }) => Promise<object>) =>
  forEverybody(async (call, request) => run({ ...call, caller: await identify(call, request) }))

/** For functions whose refusals the page reads from an answer that is fine otherwise. */
export const tellingRefusals =
  <Given extends Call>(run: (call: Given) => Promise<object>) =>
  (call: Given) =>
    run(call).catch((error: unknown) => {
      if (error instanceof Refusal) return { error: error.message }
      throw error
    })

/** A function that only the service itself calls, by the clock. */
export const forService = (run: (call: Call) => Promise<object>) =>
  forEverybody(async (call, request) => {
    const { serviceKey } = call.platform
    if (request.headers.get('authorization') !== `Bearer ${serviceKey}`)
      throw new Refusal(403, 'Только для самого сервиса.')
    return run(call)
  })

/** A function that also works without a session. */
export const forEverybody = (run: (call: Call, request: Request) => Promise<object>) =>
  serving(answering(run))

/** For functions that have more to serve than this. */
export const answering =
  (run: (call: Call, request: Request) => Promise<object>): EdgeFunction =>
  async (request, platform) => {
    try {
      const text = await request.text()
      const isForm = request.headers.get('content-type')?.startsWith('application/x-www-form-urlencoded')
      const body: unknown = isForm ? Object.fromEntries(new URLSearchParams(text)) : JSON.parse(text || '{}')
      if (!body || typeof body !== 'object') throw new SyntaxError()
      return Response.json(
        await run({ body: body as Body, platform, accounts: createAccounts(platform) }, request),
      )
    } catch (error) {
      const { message, code, status } = refusalOf(error)
      return Response.json({ error: message, code }, { status })
    }
  }

/** A function that reads requests and words answers by itself. */
export function serving(answer: EdgeFunction): EdgeFunction {
  if (deno) void import('./hosted.ts').then(({ serveHosted }) => serveHosted(answer, deno.serve, deno.env))
  return answer
}

/** What the caller hears of a failure. The database's own refusals are finished sentences too. */
export function refusalOf(error: unknown): Refusal {
  if (error instanceof Refusal) return error
  const { code, message } = error as { code?: string; message: string }
  // a value that no text or id can be
  if (error instanceof SyntaxError || code?.startsWith('22')) return new Refusal(400, 'Запрос не разобран.')
  const status = { '42501': 403, P0001: 400, '54001': 400 }[code ?? '']
  if (status) return new Refusal(status, message)
  // only where it happened: database errors carry their values along, and a body may hold secrets
  console.error(error instanceof Error ? error.stack : error)
  return new Refusal(500, 'Сервис не ответил. Повторите позже.')
}

/** Who asks, by the session that the request carries. */
export async function identify(
  { platform, accounts }: Omit<Call, 'body'>,
  request: Request,
): Promise<Caller> {
  const token = request.headers.get('authorization')?.replace(/^Bearer /i, '') ?? ''
  if (!token || token === platform.publicKey) throw new Refusal(401, SIGN_IN)
  const account = await accounts.ofSession(token).catch((error: unknown) => {
    if (error instanceof AccountFailure && error.status < 500) throw new Refusal(401, SIGN_IN)
    throw error
  })
  const session = sessionOf(token)
  const ended = await platform.query('select from private.ended_sessions where session_id = $1', [session])
  if (ended.length) throw new Refusal(401, SIGN_IN)
  return { ...account, session }
}

/** The account service has just checked the token, so its claims can be read as they are. */
function sessionOf(token: string): string {
  const claims = token.split('.')[1].replaceAll('-', '+').replaceAll('_', '/')
  return (JSON.parse(atob(claims)) as { session_id: string }).session_id
}

export function text(body: Body, name: string): string {
  const value = body[name]
  if (typeof value !== 'string') throw new Refusal(400, 'Запрос неполный.')
  return value
}
