import { AuthFailure } from './failure.ts'

export async function body(request: Request): Promise<Record<string, unknown>> {
  const value: unknown = await request.json().catch(() => undefined)
  if (!value || typeof value !== 'object') throw new AuthFailure(400, 'bad_json', 'Запрос не разобран.')
  return value as Record<string, unknown>
}
