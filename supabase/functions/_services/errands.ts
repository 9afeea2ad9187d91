import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'

export type ErrandKind = 'command' | 'commit' | 'form' | 'sign-in'

const UNCERTAIN = 'Это было начато, но чем закончилось, неизвестно. Проверьте сами, прежде чем повторять.'
const TAKEN = 'Это уже выполнено или выполняется на другом компьютере. Посмотрите в чате, что получилось.'
const OLD = 'Подтверждение устарело. Проверьте действие ещё раз.'

/** What somebody has looked through, kept as it was then, to be done once. */
export const createErrands = ({ query, vault }: Pick<Platform, 'query' | 'vault'>) => ({
  /**
   * Gives the number by which it is asked for. Of one `proposal`, only what was looked through last can be carried out,
   * and nothing once it was: then the number leads whoever did it to what came of it, should they not have heard.
   */
  async keep(person: string, kind: ErrandKind, content: object, proposal?: string): Promise<string> {
    const [kept] = await query<{ id: string }>(
      `insert into private.ai_errands as errand (user_id, kind, content, proposal) values ($1, $2, $3, $4)
      on conflict (proposal) do update
        set id = excluded.id, user_id = excluded.user_id, kind = excluded.kind, content = excluded.content, at = now()
        where errand.state = 'ready' returning id`,
      [person, kind, await vault.seal(JSON.stringify(content)), proposal ?? null],
    )
    if (kept) return kept.id
    const [done] = await query<{ id: string }>(
      `select id from private.ai_errands where proposal = $1 and user_id = $2 and kind = $3 and state = 'done'`,
      [proposal, person, kind],
    )
    if (!done) throw new Refusal(409, TAKEN)
    return done.id
  },

  drop: (id: string, person: string, kind: ErrandKind) =>
    query(`delete from private.ai_errands where id = $1 and user_id = $2 and kind = $3 and state = 'ready'`, [
      id,
      person,
      kind,
    ]),

  /** What came of it, for who only waits. Nothing as long as it isn't over. */
  async outcome<Result extends object>(id: string, person: string, kind: ErrandKind) {
    const [errand] = await query<{ result: string | null }>(
      'select result from private.ai_errands where id = $1 and user_id = $2 and kind = $3',
      [id, person, kind],
    )
    if (!errand) throw new Refusal(404, OLD)
    return errand.result ? (JSON.parse(await vault.open(errand.result)) as Result) : undefined
  },

  /**
   * Whoever asks again gets the same answer. A refusal by `work` means that nothing has happened yet, so that it may be
   * tried again; after any other failure nobody knows. `person` is missing where only the number proves anything.
   */
  async run<Content, Result extends object>(
    id: string,
    person: string | null,
    kind: ErrandKind,
    work: (content: Content) => Promise<Result>,
  ): Promise<Result> {
    const [taken] = await query<{ content: string }>(
      `update private.ai_errands set state = 'begun'
      where id = $1 and user_id = coalesce($2, user_id) and kind = $3 and state = 'ready'
        and at > now() - interval '1 hour' returning content`,
      [id, person, kind],
    )
    if (!taken) {
      const [{ state, result } = {}] = await query<{ state?: string; result?: string | null }>(
        'select state, result from private.ai_errands where id = $1 and user_id = coalesce($2, user_id) and kind = $3',
        [id, person, kind],
      )
      if (result) return JSON.parse(await vault.open(result)) as Result
      // what came of it is kept for a day
      throw new Refusal(409, state === 'begun' ? UNCERTAIN : state === 'done' ? TAKEN : OLD)
    }
    try {
      const result = await work(JSON.parse(await vault.open(taken.content)) as Content)
      await query(`update private.ai_errands set state = 'done', result = $2 where id = $1`, [
        id,
        await vault.seal(JSON.stringify(result)),
      ])
      return result
    } catch (error) {
      if (!(error instanceof Refusal)) {
        console.error(error instanceof Error ? error.stack : error)
        throw new Refusal(502, UNCERTAIN)
      }
      await query(`update private.ai_errands set state = 'ready' where id = $1`, [id])
      throw error
    }
  },
})
