-- What pages ask for by name. Refusals are finished sentences: people read them as they stand.

/* The signed-in user. An error, never an empty answer: a page takes "no chats" as true and forgets them. */
create function private.require_user() returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.uid();
begin
  if me is null then
    raise exception using errcode = '42501', message = 'Сессия завершена. Войдите заново.';
  end if;
  return me;
end $$;

create function private.refuse(reason text) returns void
language plpgsql set search_path = '' as $$
begin
  raise exception using errcode = '42501', message = reason;
end $$;

create function private.my_role(conversation uuid) returns text
language sql stable security definer set search_path = '' as $$
  select role from public.conversation_members
  where conversation_id = conversation and user_id = private.uid() and left_at is null
$$;

/* A group's managers, and either side of any other chat. */
create function private.may_manage(conversation uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.conversations c
    where c.id = conversation and case c.kind when 'group' then private.my_role(c.id) in ('owner', 'admin')
      else private.my_role(c.id) is not null end)
$$;

create function private.require_member(conversation uuid) returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  if private.my_role(conversation) is null then
    perform private.refuse('Чат не найден');
  end if;
  return me;
end $$;

-- Finding people. Custom plans, since a prefix can use an index only when it is known.
create function public.search_profiles(handle_query text)
returns table (id uuid, handle text, display_name text, avatar_path text)
language plpgsql stable security definer set search_path = '' set plan_cache_mode = force_custom_plan as $$
declare
  me uuid := private.require_user();
  query text := lower(btrim(handle_query));
  by_handle_only boolean := query ^@ '@';
  key text;
begin
  if by_handle_only then
    query := substr(query, 2);
  end if;
  if char_length(query) not between 2 and 80 then
    return;
  end if;
  key := private.search_key(query);
  return query
    select p.id, p.handle, p.display_name, p.avatar_path from public.profiles p
    where p.id <> me
      and (p.handle ^@ query and p.handle <> 'u_' || left(replace(p.id::text, '-', ''), 22)
        or not by_handle_only and (lower(p.display_name) ^@ query or key <> '' and p.search_key ^@ key))
    order by p.handle <> query, not p.handle ^@ query, p.handle
    limit 30;
end $$;

-- One chat for each pair, also when both open it at the same moment. Whoever hears `created` makes the key; when
-- that answer was lost and no key came within a minute, the next caller hears it again.
create function public.create_direct(target_user_id uuid) returns table (conversation_id uuid, created boolean)
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  pair text := least(me::text, target_user_id::text) || ':' || greatest(me::text, target_user_id::text);
  chat public.conversations;
begin
  if target_user_id = me or not exists (select from public.profiles p where p.id = target_user_id) then
    raise exception 'Пользователь не найден';
  end if;
  insert into public.conversations (kind, created_by, direct_key, key_promised_at)
    values ('direct', me, pair, clock_timestamp()) on conflict (direct_key) do nothing returning * into chat;
  if chat.id is not null then
    insert into public.conversation_members (conversation_id, user_id) values (chat.id, me), (chat.id, target_user_id);
    return query select chat.id, true;
    return;
  end if;
  select * into chat from public.conversations c where c.direct_key = pair for update;
  if chat.key_promised_at > clock_timestamp() - interval '60 seconds'
    or exists (select from public.conversation_device_keys k where k.conversation_id = chat.id) then
    return query select chat.id, false;
    return;
  end if;
  update public.conversations set key_promised_at = clock_timestamp() where id = chat.id;
  return query select chat.id, true;
end $$;

/* What each person has yet to read: of chats they are in, what they still see there. */
create view private.news as
  select u.user_id, u.conversation_id, u.message_id
  from private.unread u join public.messages m on m.id = u.message_id
  join public.conversation_members member on member.conversation_id = u.conversation_id and member.user_id = u.user_id
  where member.left_at is null and member.sees_since <= m.created_at and (m.expires_at is null or m.expires_at > now());

create function public.get_unread_counts() returns table (conversation_id uuid, unread_count bigint)
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  perform private.mark_delivered(me);
  return query select n.conversation_id, count(*) from private.news n where n.user_id = me group by n.conversation_id;
end $$;

create function public.get_conversation_previews(target_conversation_ids uuid[])
returns table (conversation_id uuid, message_id uuid, kind text, ciphertext text, nonce text, aad text,
  created_at timestamptz, expires_at timestamptz)
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  return query
    select member.conversation_id, newest.id, newest.kind, newest.ciphertext, newest.nonce, newest.aad,
      newest.created_at, newest.expires_at
    from public.conversation_members member cross join lateral (
      select * from public.messages m
      where m.conversation_id = member.conversation_id and m.created_at >= member.sees_since
        and (m.expires_at is null or m.expires_at > now())
      order by m.created_at desc, m.id desc limit 1) newest
    where member.user_id = me and member.left_at is null and member.conversation_id = any (target_conversation_ids);
end $$;

create function public.mark_visible_messages_read(target_conversation_id uuid, target_message_ids uuid[]) returns bigint
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_member(target_conversation_id);
begin
  if cardinality(target_message_ids) > 100 then
    raise exception 'За один раз можно отметить не больше ста сообщений.';
  end if;
  with read as (
    delete from private.unread u where u.user_id = me and u.conversation_id = target_conversation_id
      and u.message_id = any (target_message_ids) returning u.message_id)
  insert into public.message_receipts as receipt (message_id, user_id, read_at) select message_id, me, now() from read
    on conflict (message_id, user_id) do update set read_at = coalesce(receipt.read_at, excluded.read_at);
  return (select count(*) from private.news n where n.user_id = me and n.conversation_id = target_conversation_id);
end $$;

/* One other member is enough, so that a state never goes back when somebody leaves. */
create function public.get_message_delivery_states_for_messages(target_message_ids uuid[])
returns table (message_id uuid, status text)
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  if cardinality(target_message_ids) > 200 then
    raise exception 'За один раз можно спросить не больше чем о двухстах сообщениях.';
  end if;
  return query
    select m.id, case when count(r.read_at) > 0 then 'read' when count(r.user_id) > 0 then 'delivered' else 'sent' end
    from public.messages m left join public.message_receipts r on r.message_id = m.id
    where m.id = any (target_message_ids) and m.sender_id = me
    group by m.id;
end $$;

create function public.get_conversation_presence(target_conversation_id uuid) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.require_member(target_conversation_id);
  return jsonb_build_object('serverNow', now(), 'members', (
    select coalesce(jsonb_agg(jsonb_build_object('userId', m.user_id, 'lastSeenAt', d.last, 'onlineUntil', d.online)), '[]')
    from public.conversation_members m cross join lateral (
      select max(seen_at) as last,
        -- "away" is written as 1970
        max(seen_at) filter (where signed_out_at is null and last_seen_at > '2000-01-01') + interval '90 seconds' as online
      from public.devices where user_id = m.user_id) d
    where m.conversation_id = target_conversation_id and m.left_at is null));
end $$;

create function public.clear_conversation_history(target_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  moment timestamptz;
begin
  perform private.require_member(target_conversation_id);
  if not private.may_manage(target_conversation_id) then
    perform private.refuse('Только владелец или администратор может удалить историю группы');
  end if;
  update public.conversations set history_cleared_at = clock_timestamp() where id = target_conversation_id
    returning updated_at into moment;
  -- deleted singly, since pages must hear of those they may hold
  delete from public.messages where id in (select id from public.messages
    where conversation_id = target_conversation_id and created_at <= moment order by created_at desc limit 1000);
  perform private.forget(target_conversation_id, moment);
end $$;

/* Beyond the newest ten thousand, messages that were there before go all at once when the time is up. */
create function public.set_conversation_retention(target_conversation_id uuid, requested_minutes integer) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  since timestamptz;
begin
  perform private.require_member(target_conversation_id);
  if not private.may_manage(target_conversation_id) then
    perform private.refuse('Нет прав для изменения автоудаления');
  end if;
  if requested_minutes not between 1 and 60 then
    raise exception 'Укажите время от 1 до 60 минут';
  end if;
  update public.conversations set retention_minutes = requested_minutes, retention_changed_at = clock_timestamp()
    where id = target_conversation_id returning retention_changed_at into since;
  update public.messages set expires_at = since + make_interval(mins => requested_minutes)
    where id in (
      select id from public.messages where conversation_id = target_conversation_id and expires_at > now()
      union (select id from public.messages where conversation_id = target_conversation_id and expires_at is null
        order by created_at desc limit 10000));
  return requested_minutes;
end $$;

create function public.set_conversation_notification_sound(
  target_conversation_id uuid, mute_indefinitely boolean, mute_until timestamptz) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_member(target_conversation_id);
begin
  update public.conversation_members
    set notification_sound_muted_indefinitely = coalesce(mute_indefinitely, false),
      notification_sound_muted_until = mute_until
    where conversation_id = target_conversation_id and user_id = me;
  return jsonb_build_object('mutedIndefinitely', coalesce(mute_indefinitely, false), 'mutedUntil', mute_until);
end $$;

create function public.brain_text_delivery_state(p_conversation_id uuid, p_task_id text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  message uuid;
begin
  perform private.require_member(p_conversation_id);
  select id into message from public.messages
    where conversation_id = p_conversation_id and source_ai_brain_task_id = p_task_id;
  return jsonb_build_object('enabled', true, 'delivered', message is not null, 'messageId', message);
end $$;

create function public.brain_image_delivery_state(p_conversation_id uuid, p_operation_id text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  message uuid;
begin
  perform private.require_member(p_conversation_id);
  select id into message from public.messages
    where conversation_id = p_conversation_id and source_ai_brain_operation_id = p_operation_id;
  return jsonb_build_object('delivered', message is not null, 'messageId', message);
end $$;

grant execute on function
  public.search_profiles(text),
  public.create_direct(uuid),
  public.get_unread_counts(),
  public.get_conversation_previews(uuid[]),
  public.mark_visible_messages_read(uuid, uuid[]),
  public.get_message_delivery_states_for_messages(uuid[]),
  public.get_conversation_presence(uuid),
  public.clear_conversation_history(uuid),
  public.set_conversation_retention(uuid, integer),
  public.set_conversation_notification_sound(uuid, boolean, timestamptz),
  public.brain_text_delivery_state(uuid, text),
  public.brain_image_delivery_state(uuid, text)
to authenticated;
