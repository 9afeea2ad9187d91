-- Whoever loses a computer removes it and then sets a new password. The removed one may be switched off: its session,
-- which opens nothing any more, lasts until its page has learned that it must forget its keys.

create function private.removed_sessions(account uuid) returns setof uuid
language sql stable set search_path = '' as $$
  select d.session_id from public.devices d join private.ended_sessions e on e.session_id = d.session_id
  where d.user_id = account and d.signed_out_at is not null
$$;

create or replace function private.keep_only_session(account uuid, kept uuid) returns void
language sql set search_path = '' as $$
  delete from auth.one_time_tokens where user_id = account;
  -- the account service has set an end to all of them
  update auth.sessions set not_after = null where id in (select private.removed_sessions(account));
  delete from auth.sessions
    where user_id = account and id <> kept and id not in (select private.removed_sessions(account));
  delete from public.devices where user_id = account and signed_out_at is null and session_id is distinct from kept
$$;
