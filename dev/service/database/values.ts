// How Postgres' values arrive, the same from the embedded database and from a real server.

const asText = (value: string) => value

/** By type number: int8 as number, every time as the text that Postgres prints (a Date would lose microseconds). */
export const parsers: Record<number, (value: string) => unknown> = {
  20: Number,
  1082: asText,
  1083: asText,
  1114: asText,
  1184: asText,
}

/** Postgres calls the second line of an error `detail`; clients of the service know it as `details`. */
export async function withDetails<T>(work: Promise<T>): Promise<T> {
  try {
    return await work
  } catch (error) {
    if (error instanceof Error && 'code' in error) {
      const { detail, hint } = error as { detail?: string; hint?: string }
      Object.assign(error, { details: detail ?? null, hint: hint ?? null })
    }
    throw error
  }
}
