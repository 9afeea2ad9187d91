/*
 * Asks Postgres's own catalogs for the functions and primary keys of the schema `public` and
 * returns both as maps by name. How a function answers decides the SQL that its call is wrapped
 * in, and the keys say what an upsert conflicts on. The result is a snapshot: what is created
 * after the call isn't in it.
 */
import type { Database } from '../../database/index.ts'

export type Routine = {
  arguments: { name: string; type: string }[]
  /** How its answer looks: nothing, one value, a list of values, or rows with column names. */
  answers: 'nothing' | 'value' | 'values' | 'rows'
}

export type Catalog = Awaited<ReturnType<typeof readCatalog>>

/** The functions and keys of the exposed schema: what a request's address cannot tell. */
export async function readCatalog({ query }: Pick<Database, 'query'>) {
  // `proargnames` may also name output columns, while `proargtypes` holds the inputs alone; the
  // slice to `pronargs` keeps the two in step. The mode 't' marks a column of `returns table`.
  const routines = await query<{ name: string } & Routine>(`
    select p.proname as name,
      coalesce((select json_agg(json_build_object('name', n, 'type', format_type(t, null)) order by i)
        from unnest(p.proargnames[1:p.pronargs], p.proargtypes::oid[]) with ordinality as a(n, t, i)), '[]') as arguments,
      case when p.prorettype = 'void'::regtype then 'nothing'
        when not p.proretset then 'value'
        when 't' = any (p.proargmodes) or t.typtype = 'c' then 'rows'
        else 'values' end as answers
    from pg_proc p join pg_type t on t.oid = p.prorettype
    where p.pronamespace = 'public'::regnamespace and p.prokind = 'f'`)
  const keys = await query<{ table: string; columns: string[] }>(`
    select c.relname as table, (select json_agg(a.attname) from pg_attribute a
      where a.attrelid = c.oid and a.attnum = any (i.indkey)) as columns
    from pg_index i join pg_class c on c.oid = i.indrelid
    where i.indisprimary and c.relnamespace = 'public'::regnamespace`)
  return {
    routines: new Map(routines.map(({ name, ...routine }) => [name, routine])),
    primaryKeys: new Map(keys.map(({ table, columns }) => [table, columns])),
  }
}
