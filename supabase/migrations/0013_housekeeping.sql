-- Called every 15 seconds.

create table private.chores (
  last_cleaning timestamptz not null default '-infinity'
);
insert into private.chores default values;

create function private.housekeeping() returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.end_silent_calls();
  delete from public.messages where id in (
    select m.id from private.forgotten f cross join lateral (
      select id from public.messages where conversation_id = f.conversation_id and created_at <= f.until limit 5000) m
    limit 5000);
  update private.chores set last_cleaning = now() where last_cleaning < now() - interval '1 minute';
  if not found then
    return;
  end if;
  delete from public.messages where id in (select id from public.messages where expires_at <= now() limit 5000);
  delete from private.forgotten f where not exists (
    select from public.messages m where m.conversation_id = f.conversation_id and m.created_at <= f.until);
  perform private.forget(c.id, c.retention_changed_at) from public.conversations c
    where c.retention_changed_at + make_interval(mins => c.retention_minutes) <= now() and exists (
      select from public.messages m
      where m.conversation_id = c.id and m.created_at <= c.retention_changed_at and m.expires_at is null);
  perform private.close_link(id) from private.device_links
    where expires_at <= now() and state in ('waiting', 'claimed', 'approved');
  -- both screens still ask for the end for a while
  delete from private.device_links where expires_at < now() - interval '1 hour';
  delete from private.attempts where at < now() - interval '1 day';
  delete from private.gone_messages where at < now() - interval '30 days';
  delete from private.ended_sessions ended where ended_at < now() - interval '1 day'
    and not exists (select from auth.sessions s where s.id = ended.session_id);
end $$;
