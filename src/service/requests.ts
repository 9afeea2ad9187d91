// The steps that every request of messaging shares: a deadline, and an error that is thrown.
import { withRequestDeadline } from './deadlines.ts'

type Request = {
  abortSignal(signal: AbortSignal): { throwOnError(): PromiseLike<{ data: unknown }> }
}

/** Longer lists of ids make addresses that a gateway cuts off. */
const IDS_PER_REQUEST = 100

/** What the service answered; the caller names its form, as laid down in `rows.ts`. */
export async function answer<T>(request: Request, ms?: number, lateMessage?: string): Promise<T> {
  const { data } = await withRequestDeadline(
    (signal) => request.abortSignal(signal).throwOnError(),
    ms,
    lateMessage,
  )
  return data as T
}

/** Asks in slices for rows that belong to many ids, and joins the answers. */
export async function rowsOf<Row>(ids: Iterable<string>, ask: (slice: string[]) => Request): Promise<Row[]> {
  const distinct = [...new Set(ids)]
  const slices: Promise<Row[]>[] = []
  for (let start = 0; start < distinct.length; start += IDS_PER_REQUEST) {
    slices.push(answer<Row[]>(ask(distinct.slice(start, start + IDS_PER_REQUEST))))
  }
  return (await Promise.all(slices)).flat()
}
