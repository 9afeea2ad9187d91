/*
 * Reads request bodies as JSON objects: text that doesn't parse becomes undefined, which `record`
 * refuses with the same 400 as null, arrays and bare values.
 */
import { AuthFailure } from './failure.ts'

export const unreadable = () => new AuthFailure(400, 'bad_json', 'Запрос не разобран.')

export const body = async (request: Request) => record(await request.json().catch(() => undefined))

export function record(value: unknown) {
  if (!value || typeof value !== 'object' || Array.isArray(value)) throw unreadable()
  return value as Record<string, unknown>
}
