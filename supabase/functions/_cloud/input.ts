// Reads what strangers sent. Whatever doesn't fit is refused here, before any statement sees it.
import { Refusal } from '../_platform/function.ts'

export type Input = Record<string, unknown>

export const invalid = (message = 'Запрос неполный или неверный.') => new Refusal(400, message, 'INVALID')

const UUID = /^[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}$/

export function id(input: Input, name: string): string {
  const value = input[name]
  if (typeof value !== 'string' || !UUID.test(value)) throw invalid()
  return value
}

export const optionalId = (input: Input, name: string) =>
  input[name] === undefined ? undefined : id(input, name)

/** `most`: UTF-16 units, as text fields count them. */
export function text(input: Input, name: string, most: number): string {
  const value = input[name]
  // the database knows no zero, and a half of a pair is no character
  if (typeof value !== 'string' || value.includes('\0') || !value.isWellFormed()) throw invalid()
  if (value.length > most) throw invalid(`Текст длиннее ${most} символов.`)
  return value
}

export function flag(input: Input, name: string): boolean {
  const value = input[name]
  if (typeof value !== 'boolean') throw invalid()
  return value
}

export function oneOf<const T extends string>(input: Input, name: string, values: readonly T[]): T {
  const value = values.find((known) => known === input[name])
  if (value === undefined) throw invalid()
  return value
}

/** A moment as the service itself wrote it. */
export function time(input: Input, name: string): string {
  const value = text(input, name, 40)
  if (!/^\d{4}-\d\d-\d\dT[\d:.]+(?:Z|[+-]\d\d:\d\d)$/.test(value) || Number.isNaN(Date.parse(value)))
    throw invalid()
  return value
}

/** A whole number between the two, both included. */
export function whole(input: Input, name: string, least: number, most: number): number {
  const value = input[name]
  if (!Number.isInteger(value) || (value as number) < least || (value as number) > most) throw invalid()
  return value as number
}

export function list(input: Input, name: string, most: number): Input[] {
  const value = input[name]
  if (!Array.isArray(value) || value.length > most || !value.every(isInput)) throw invalid()
  return value
}

export const isInput = (value: unknown): value is Input =>
  !!value && typeof value === 'object' && !Array.isArray(value)
