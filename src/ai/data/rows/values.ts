// What a column holds, or nothing: an older or newer service may send something else.

export type Row = Partial<Record<string, unknown>>

export const rowOf = (value: unknown): Row | undefined =>
  value && typeof value === 'object' && !Array.isArray(value) ? value : undefined

export const isText = (value: unknown): value is string => typeof value === 'string'
export const textOf = (value: unknown) => (isText(value) ? value : undefined)
export const textsOf = (value: unknown) => (Array.isArray(value) ? value.filter(isText) : undefined)

export const oneOf = <Word extends string>(value: unknown, words: readonly Word[]) =>
  words.find((word) => word === value)
