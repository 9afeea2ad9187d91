import { refusalOf, serving } from '../_platform/function.ts'
import type { EdgeFunction, Platform } from '../_platform/platform.ts'
import type { CloudResponse } from './contract.ts'

type Work = (request: Request, platform: Platform) => Promise<unknown>

/** Answers every request with `ok` and its result, or with what went wrong. Files go out as they are. */
export const inEnvelope = (run: Work, { trueStatus }: { trueStatus: boolean }): EdgeFunction =>
  serving(async (request, platform) => {
    try {
      const result = await run(request, platform)
      if (result instanceof Response) return result
      return Response.json({ ok: true, result: result ?? {} } satisfies CloudResponse)
    } catch (error) {
      const { status, message, code = codes[status] ?? 'INVALID' } = refusalOf(error)
      const answer: CloudResponse = { ok: false, error: { code, message } }
      return Response.json(answer, { status: trueStatus ? status : 200 })
    }
  })

/** For refusals that carry no code of their own. */
const codes: Record<number, string> = {
  401: 'UNAUTHORIZED',
  403: 'FORBIDDEN',
  404: 'NOT_FOUND',
  429: 'LIMIT',
  500: 'INTERNAL',
  503: 'INTERNAL',
}
