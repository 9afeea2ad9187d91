-- The Brain's work goes on by itself, and what it leaves behind is cleared away.

/* Files whose rows are gone: their bytes go with the next sweep. */
create table private.gone_files (path text primary key);

create function private.ai_file_gone() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into private.gone_files values (old.path) on conflict do nothing;
  return null;
end $$;
create trigger ai_file_gone after delete on private.ai_files for each row execute function private.ai_file_gone();

create or replace function private.sweep_media() returns setof text
language sql set search_path = '' as $$
  with gone as (
    delete from private.gone_files where path in (select path from private.gone_files limit 500) returning path),
  unshown as (
    delete from private.media_objects file
    where path in (select path from private.media_objects f
      where (f.named or f.created_at < now() - case f.scope when 'attachment' then interval '30 days' else interval '1 day' end)
        and not private.is_shown(f)
      limit 500)
    returning file.path)
  select path from gone union all select path from unshown
$$;

/* Whether there is anything that nobody works on yet. */
create function private.ai_work_waits() returns boolean
language sql stable set search_path = '' as $$
  select exists (select from private.ai_tasks where due_at <= now() and (leased_until is null or leased_until < now()))
$$;
