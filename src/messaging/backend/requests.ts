// The two steps that every request of messaging shares: a deadline, and an error that is thrown.
import { withRequestDeadline } from './deadline.ts'

type Answer<T> = { data: T; error: unknown }
type Request<T> = PromiseLike<Answer<T>> & { abortSignal(signal: AbortSignal): PromiseLike<Answer<T>> }

/** Longer lists of ids make addresses that a gateway cuts off. */
const IDS_PER_REQUEST = 100

export async function answerOf<T>(
  request: Request<T>,
  ms?: number,
  message?: string,
): Promise<NonNullable<T>> {
  const { data, error } = await withRequestDeadline((signal) => request.abortSignal(signal), ms, message)
  if (error) throw error
  return data as NonNullable<T>
}

/** Asks in slices for rows that belong to many ids, and joins the answers in order. */
export async function rowsOf<Id, Row>(
  ids: Iterable<Id>,
  ask: (slice: Id[]) => Request<Row[] | null>,
): Promise<Row[]> {
  const distinct = [...new Set(ids)]
  const slices: Promise<Row[]>[] = []
  for (let start = 0; start < distinct.length; start += IDS_PER_REQUEST) {
    slices.push(answerOf(ask(distinct.slice(start, start + IDS_PER_REQUEST))))
  }
  return (await Promise.all(slices)).flat()
}
