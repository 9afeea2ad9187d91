-- What happens by itself when rows change.

-- A new account: its profile comes in the same transaction, so a taken or impossible handle fails the sign-up.
create function private.new_account() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  told jsonb := new.raw_user_meta_data;
  handle text := coalesce(told ->> 'handle', 'u_' || left(replace(new.id::text, '-', ''), 22));
begin
  -- functions give accounts their addresses later: one that was chosen freely could keep somebody else's from them
  if new.email <> '' then
    perform private.refuse('Регистрация по почте не ведётся.');
  end if;
  perform private.free_abandoned_login(handle, told ->> 'registration');
  insert into public.profiles (id, handle, display_name, profile_name_required)
  values (new.id, handle,
    coalesce(nullif(left(btrim(regexp_replace(told ->> 'display_name', '\s+', ' ', 'g')), 80), ''), handle),
    coalesce(told ->> 'ruvo_entry_version' = '2', false));
  return new;
end $$;
create trigger new_account after insert on auth.users for each row execute function private.new_account();

-- Times are the server's, whatever the page sends: lists are ordered by them.
create function private.touch() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := greatest(clock_timestamp(), old.updated_at + interval '1 microsecond');
  return new;
end $$;
create trigger touch before update on public.profiles for each row execute function private.touch();
-- a new owner is no news that would lift the chat to the top
create trigger touch before update on public.conversations for each row
  when (old.created_by is not distinct from new.created_by) execute function private.touch();

-- The update locks the conversation's row, so that messages commit in the order of their times.
create function private.new_message() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  minutes integer;
begin
  if exists (select from private.gone_messages where message_id = new.id) then
    return null;
  end if;
  update public.conversations set updated_at = updated_at where id = new.conversation_id
    returning updated_at, retention_minutes into new.created_at, minutes;
  new.expires_at := new.created_at + make_interval(mins => minutes);
  return new;
end $$;
create trigger new_message before insert on public.messages for each row execute function private.new_message();

create function private.messages_sent() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if (select count(*) > 10 or count(distinct conversation_id) > 1 from sent) then
    raise exception 'За один раз можно отправить не больше десяти сообщений в один чат.';
  end if;
  insert into private.unread (user_id, message_id, conversation_id)
    select m.user_id, sent.id, sent.conversation_id
    from sent join public.conversation_members m using (conversation_id)
    where m.left_at is null and m.user_id <> sent.sender_id;
  update private.media_objects o set named = true from sent
    where o.conversation_id = sent.conversation_id and o.message_id = sent.id and not o.named;
  return null;
end $$;
create trigger messages_sent after insert on public.messages referencing new table as sent
  for each statement execute function private.messages_sent();

/* What was said up to a moment goes out of sight now and is deleted later: a long past would take minutes. */
create function private.forget(conversation uuid, moment timestamptz) returns void
language sql set search_path = '' as $$
  update public.conversation_members set sees_since = moment where conversation_id = conversation and sees_since < moment;
  insert into private.forgotten as past values (conversation, moment)
    on conflict (conversation_id) do update set until = greatest(past.until, excluded.until)
$$;

create function private.conversation_deleted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.forget(old.id, 'infinity');
  return null;
end $$;
create trigger conversation_deleted after delete on public.conversations
  for each row execute function private.conversation_deleted();

-- A conversation's own end takes its messages along: nobody can send them again.
create function private.messages_deleted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into private.gone_messages (message_id)
    select gone.id from gone join public.conversations c on c.id = gone.conversation_id
    on conflict do nothing;
  return null;
end $$;
create trigger messages_deleted after delete on public.messages referencing old table as gone
  for each statement execute function private.messages_deleted();

create function private.photo_named() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update private.media_objects set named = true where path = new.avatar_path and not named;
  return null;
end $$;
create trigger photo_named after update of avatar_path on public.profiles for each row
  when (new.avatar_path is not null) execute function private.photo_named();
create trigger photo_named after update of avatar_path on public.conversations for each row
  when (new.avatar_path is not null) execute function private.photo_named();

/* The user's messages have reached one of their computers. After a long absence that is told by and by. */
create function private.mark_delivered(recipient uuid) returns void
language sql set search_path = '' as $$
  with delivered as (
    update private.unread set delivered = true where ctid = any (array(
      select ctid from private.unread where user_id = recipient and not delivered limit 500))
    returning message_id)
  insert into public.message_receipts (message_id, user_id) select message_id, recipient from delivered
    on conflict do nothing
$$;

-- A row belongs to the session that last gave a sign of life through it, so that a row left behind by an
-- interrupted link never locks out the real computer. But no session moves to a row that is another's: signed out in
-- its own place, it would live on there.
create function private.device_write() returns trigger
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
  if new.signed_out_at is not null and (tg_op = 'INSERT' or old.signed_out_at is null) then
    new.signed_out_at := now();
    if new.session_id is not null then
      insert into private.ended_sessions values (new.session_id) on conflict do nothing;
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
create trigger device_write before insert or update on public.devices for each row
  when (pg_trigger_depth() = 0) execute function private.device_write();

create function private.device_seen() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.mark_delivered(new.user_id);
  return null;
end $$;
create trigger device_seen after update on public.devices for each row
  when (new.seen_at is distinct from old.seen_at) execute function private.device_seen();
