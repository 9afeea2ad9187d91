-- Called every 15 seconds.

create table private.chores (
  last_cleaning timestamptz not null default '-infinity'
);
insert into private.chores default values;

create function private.housekeeping() returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.end_silent_calls();
  update private.chores set last_cleaning = now() where last_cleaning < now() - interval '1 minute';
  if not found then
    return;
  end if;
  delete from public.messages where id in (select id from public.messages where expires_at <= now() limit 5000);
  perform private.close_link(id) from private.device_links
    where expires_at <= now() and state in ('waiting', 'claimed', 'approved');
  -- both screens still ask for the end for a while
  delete from private.device_links where expires_at < now() - interval '1 hour';
  delete from private.attempts where at < now() - interval '1 day';
  delete from private.gone_messages where at < now() - interval '30 days';
  delete from private.ended_sessions ended where ended_at < now() - interval '1 day'
    and not exists (select from auth.sessions s where s.id = ended.session_id);
end $$;
