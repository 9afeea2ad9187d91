-- Changes for open pages, caught by triggers on the tables of the publication `supabase_realtime`.
--
-- After each commit that holds some, NOTIFY on the channel `realtime_changes` (empty payload). Then, once for all listeners:
--   select * from realtime.take_changes()
--     id bigint, schema text, "table" text, type text (INSERT | UPDATE | DELETE), commit_timestamp timestamptz,
--     record jsonb (null on DELETE), old_record jsonb (null on INSERT), columns jsonb [{name, type}],
--     readers uuid[]: the users who may see it now, or on DELETE could before,
--     owner uuid: of these, the one who hears of it even from a session that was signed out.
--   Rows come in commit order, each change once.
--   select realtime.ended_sessions(array[…]::uuid[]): which of these sessions were signed out: they hear only as `owner`.

create table if not exists realtime.changes (
  id bigint generated always as identity primary key,
  schema text not null,
  "table" text not null,
  type text not null,
  at timestamptz not null default clock_timestamp(),
  record jsonb,
  old_record jsonb,
  readers uuid[]
);
