-- A computer that was removed, and whoever came in with an old password, is out at once and for good.

-- An access token outlives its session by up to an hour, so the session itself is asked for.
create or replace function private.uid() returns uuid
language sql stable security definer set search_path = '' as $$
  select s.user_id from auth.sessions s
  where s.id = (auth.jwt() ->> 'session_id')::uuid and s.user_id = auth.uid()
    and (s.not_after is null or s.not_after > now())
    and not exists (select from private.ended_sessions e where e.session_id = s.id)
$$;

-- A row belongs to the session that last gave a sign of life through it, so that a row left behind by an
-- interrupted link never locks out the real computer. But no session moves to a row that is another's or was signed
-- out: signed out in its own place, it would live on there.
create or replace function private.device_write() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  session uuid := (auth.jwt() ->> 'session_id')::uuid;
begin
  if tg_op = 'UPDATE' and old.signed_out_at is not null then
    new.signed_out_at := old.signed_out_at;
  end if;
  -- the page's clock may be wrong: what it sends only tells "here" from "away" (1970)
  if new.last_seen_at > '2000-01-01' then
    new.last_seen_at := now();
    new.seen_at := now();
  else
    new.last_seen_at := 'epoch';
  end if;
  if new.signed_out_at is not null then
    if tg_op = 'INSERT' or old.signed_out_at is null then
      new.signed_out_at := now();
      if new.session_id is not null then
        insert into private.ended_sessions values (new.session_id) on conflict do nothing;
      end if;
    end if;
  elsif session is not null and new.session_id is distinct from session
    and (tg_op = 'UPDATE' and new.session_id is null
      or not exists (select from public.devices d where d.session_id = session))
    -- the owner's computer writes this row on behalf of a new one
    and not exists (select from private.device_links l
      where l.device_id = new.id and l.owner_id = new.user_id and l.state = 'claimed') then
    update public.devices set session_id = null where session_id = session and id <> new.id;
    new.session_id := session;
  end if;
  return new;
end $$;

create or replace function public.remote_sign_out_device(target_device_id uuid, current_device_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  session uuid := (auth.jwt() ->> 'session_id')::uuid;
begin
  if target_device_id = current_device_id
    or exists (select from public.devices where id = target_device_id and session_id = session) then
    perform private.refuse('Нельзя отключить текущее устройство с этого экрана');
  end if;
  if not exists (select from public.devices
    where id = target_device_id and user_id = me and signed_out_at is null) then
    raise exception 'Устройство уже отключено или не найдено' using hint = 'for_people';
  end if;
  perform private.sign_out_device(target_device_id);
  -- it may have prepared its return: a one-time token, a link that is still open, a session that stands in no list
  delete from auth.one_time_tokens where user_id = me;
  perform private.close_link(id) from private.device_links
    where owner_id = me and state in ('waiting', 'claimed', 'approved');
  insert into private.ended_sessions (session_id)
    select s.id from auth.sessions s
    where s.user_id = me and s.id <> session
      and not exists (select from public.devices d where d.session_id = s.id and d.signed_out_at is null)
    on conflict do nothing;
end $$;

/* After a new password: only the session that set it goes on, until its page has signed in again. */
create function private.keep_only_session(account uuid, kept uuid) returns void
language sql set search_path = '' as $$
  delete from auth.one_time_tokens where user_id = account;
  delete from auth.sessions where user_id = account and id <> kept
$$;

/* A repeat, after the first answer got lost, finds that all is done: the session went with the account. */
create or replace function public.delete_current_anonymous_account() returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := auth.uid();
begin
  if exists (select from auth.users where id = me) then
    me := private.require_user();
    if not private.is_temporary(me) then
      perform private.refuse('Профиль с паролем или телефоном удаляется только с подтверждением.');
    end if;
    perform private.delete_account(me);
  end if;
  return true;
end $$;
