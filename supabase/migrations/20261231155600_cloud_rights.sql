-- Who may read what of bots and channels, and how one message reads for one reader.

/* A file is read by whoever reads a message with it, and goes with the message. */
drop table cloud.file_uses;
create table cloud.file_uses (
  file_id uuid not null references cloud.files on delete cascade,
  message_id uuid not null references cloud.messages on delete cascade,
  primary key (file_id, message_id)
);
create index file_uses_message on cloud.file_uses (message_id);

create index chats_avatar on cloud.chats (avatar_file_id);
create index bots_avatar on cloud.bots (avatar_file_id);

create function cloud.may_read(chat cloud.chats, kind text, actor uuid) returns boolean
language sql stable as $$
  select case chat.kind when 'bot' then actor = case kind when 'user' then chat.user_id else chat.bot_id end
    else coalesce(
      (select not m.banned from cloud.members m where m.chat_id = chat.id and m.actor_kind = kind and m.actor_id = actor),
      chat.is_public and kind = 'user') end
$$;

/* Who speaks stays private: others hear the chat's id in place of a person's. */
create function cloud.message_for(reader uuid, m cloud.messages) returns jsonb
language sql stable as $$
  select jsonb_strip_nulls(jsonb_build_object(
    'id', m.id,
    'sender_id', case when m.sender_id = reader or m.sender_kind = 'bot' then m.sender_id else m.chat_id end,
    'text', m.text, 'entities', m.entities, 'media', m.media, 'reply_markup', m.reply_markup,
    'reply_to_message_id', m.reply_to_message_id, 'pinned', m.pinned,
    'created_at', m.created_at, 'edited_at', m.edited_at))
$$;

/* Counted as people come and go: every open page asks for it every few seconds. */
alter table cloud.chats add column member_count int not null default 0;
create function cloud.count_members() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  change int := 0;
  chat uuid;
begin
  if tg_op <> 'INSERT' and old.actor_kind = 'user' and not old.banned then
    change := -1;
    chat := old.chat_id;
  end if;
  if tg_op <> 'DELETE' and new.actor_kind = 'user' and not new.banned then
    change := change + 1;
    chat := new.chat_id;
  end if;
  if change <> 0 then
    update cloud.chats set member_count = member_count + change where id = chat;
  end if;
  return null;
end $$;
create trigger count_members after insert or delete or update of banned on cloud.members
  for each row execute function cloud.count_members();

-- Finding bots and channels by the beginnings of words, on either keyboard.
create function cloud.words(named text) returns text
language sql immutable parallel safe as $$
  select btrim(regexp_replace(private.search_key(named), '[^[:alnum:]]+', ' ', 'g'))
$$;
create function cloud.beginnings(query text) returns tsquery
language sql immutable parallel safe as $$
  select string_agg(word || ':*', ' & ')::tsquery from string_to_table(cloud.words(query), ' ') word where word <> ''
$$;
create index bots_words on cloud.bots using gin (to_tsvector('simple', cloud.words(name || ' ' || username)));
create index chats_words on cloud.chats using gin (to_tsvector('simple', cloud.words(name || ' ' || username)))
  where is_public;
create index chats_popular on cloud.chats (member_count) where is_public;
create index bots_busy on cloud.bots (last_update);

/* The official service, which no bot or channel may be taken for. */
insert into cloud.names (username, target_id) values ('botmaster', gen_random_uuid());

/* One rule for all who look for people. Custom plans, since a prefix can use an index only when it is known. */
create function private.find_profiles(me uuid, handle_query text)
returns table (id uuid, handle text, display_name text, avatar_path text)
language plpgsql stable security definer set search_path = '' set plan_cache_mode = force_custom_plan as $$
declare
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

create or replace function public.search_profiles(handle_query text)
returns table (id uuid, handle text, display_name text, avatar_path text)
language plpgsql stable security definer set search_path = '' as $$
begin
  return query select * from private.find_profiles(private.require_user(), handle_query);
end $$;

/* Channels outlive their owner as long as one of their administrators is there: first those who may appoint others. */
create function cloud.leave_everything(account uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  channel uuid;
  heir uuid;
begin
  for channel in select id from cloud.chats where owner_id = account for no key update loop
    select m.actor_id into heir from cloud.members m join public.profiles p on p.id = m.actor_id
      where m.chat_id = channel and m.actor_kind = 'user' and m.role = 'admin'
      order by 'admins' = any (m.permissions) desc, m.joined_at, m.actor_id limit 1;
    if heir is null then
      delete from cloud.chats where id = channel;
    else
      update cloud.members set role = 'owner', permissions = '{}'
        where chat_id = channel and actor_kind = 'user' and actor_id = heir;
      update cloud.chats set owner_id = heir where id = channel;
    end if;
  end loop;
  delete from cloud.members where actor_kind = 'user' and actor_id = account
    or actor_kind = 'bot' and actor_id in (select id from cloud.bots where owner_id = account);
end $$;

/* Other people's groups and channels outlive their owner; direct chats go for both. */
create or replace function private.delete_account(account uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  chat uuid;
  heir uuid;
begin
  delete from public.conversations c using public.conversation_members m
    where m.conversation_id = c.id and m.user_id = account and c.kind <> 'group';
  for chat in select conversation_id from public.conversation_members where user_id = account and role = 'owner' loop
    select user_id into heir from public.conversation_members
      where conversation_id = chat and user_id <> account and left_at is null
      order by role <> 'admin', joined_at, user_id limit 1;
    if heir is null then
      delete from public.conversations where id = chat;
    else
      update public.conversation_members
        set role = 'owner', can_manage_ai_agents = false, can_manage_ai_project = false
        where conversation_id = chat and user_id = heir;
      update public.conversations set created_by = heir where id = chat;
    end if;
  end loop;
  perform cloud.leave_everything(account);
  delete from auth.users where id = account;
end $$;

revoke all on cloud.file_uses from public, anon, authenticated;
revoke execute on all functions in schema cloud from public, anon, authenticated;
revoke execute on function private.find_profiles(uuid, text) from public, anon, authenticated;
