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
  "table" text not null,
  type text not null,
  at timestamptz not null default clock_timestamp(),
  record jsonb,
  old_record jsonb,
  readers uuid[]
);
-- whoever listened before this start reads everything anew
truncate realtime.changes;

create table if not exists realtime.columns (
  "table" text primary key,
  columns jsonb not null
);

create or replace function realtime.members(conversation uuid) returns setof uuid
language sql stable as $$
  select user_id from public.conversation_members where conversation_id = conversation and left_at is null
$$;

create or replace function realtime.acquaintances(person uuid) returns setof uuid
language sql stable as $$
  select other.user_id from public.conversation_members own join public.conversation_members other using (conversation_id)
    where own.user_id = person and own.left_at is null and other.left_at is null
  union select person
$$;

create or replace function realtime.message_readers(message uuid) returns setof uuid
language sql stable as $$
  select member.user_id from public.messages m join public.conversation_members member using (conversation_id)
    where m.id = message and (m.expires_at is null or m.expires_at > now())
      and member.left_at is null and member.sees_since <= m.created_at
$$;

/* For each table what its select policy says, asked the other way round: not "may this user?" but "which users may?" */
create or replace function realtime.readers("table" text, line jsonb) returns uuid[]
language plpgsql stable as $$
begin
  case "table"
    when 'profiles' then
      return array(select realtime.acquaintances((line ->> 'id')::uuid));
    when 'devices' then
      return array(select realtime.acquaintances((line ->> 'user_id')::uuid));
    when 'conversations' then
      return array(select realtime.members((line ->> 'id')::uuid));
    when 'conversation_members' then
      return array(select realtime.members((line ->> 'conversation_id')::uuid) union select (line ->> 'user_id')::uuid);
    when 'conversation_key_requests', 'ai_rooms', 'ai_project_rooms', 'ai_room_agent_installations', 'ai_room_brains',
      'ai_room_workflows', 'ai_room_workflow_runs', 'ai_room_brain_events' then
      return array(select realtime.members((line ->> 'conversation_id')::uuid));
    when 'ai_agent_memory_scopes' then
      return array(select realtime.members((line ->> 'conversation_id')::uuid) intersect select (line ->> 'owner_id')::uuid);
    when 'ai_brain_task_events' then
      return array(select realtime.members((line ->> 'conversation_id')::uuid) intersect select (line ->> 'actor_id')::uuid);
    when 'messages' then
      return array(select realtime.message_readers((line ->> 'id')::uuid));
    when 'message_reactions' then
      return array(select realtime.message_readers((line ->> 'message_id')::uuid));
    when 'message_receipts' then
      return array(select m.sender_id from public.messages m
        where m.id = (line ->> 'message_id')::uuid and m.sender_id in (select realtime.message_readers(m.id)));
    when 'conversation_device_keys' then
      return array(select realtime.members((line ->> 'conversation_id')::uuid) intersect select user_id
        from public.devices where id = (line ->> 'recipient_device_id')::uuid);
    when 'audio_calls' then
      return array(select user_id from public.audio_call_participants where call_id = (line ->> 'id')::uuid);
    when 'audio_call_participants' then
      return array(select user_id from public.audio_call_participants where call_id = (line ->> 'call_id')::uuid);
    when 'audio_call_signals' then
      return array(select user_id from public.audio_call_participants where call_id = (line ->> 'call_id')::uuid
        and status in ('invited', 'joined') and (line ->> 'target_user_id' is null or user_id in ((line ->> 'target_user_id')::uuid, (line ->> 'sender_id')::uuid)));
    -- a table that is new to the publication reaches nobody yet; an error here would hold up the changes of all others
    else
      return '{}';
  end case;
end $$;

-- Arguments: the columns left out of a new record, and those left out of an old one. As on a hosted project, an old
-- one tells its key, unless the table has an identity of its own that says nothing.
create or replace function realtime.catch_write() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  line jsonb := to_jsonb(new);
begin
  insert into realtime.changes ("table", type, record, old_record, readers) values (tg_table_name, tg_op,
    line - tg_argv[0]::text[],
    case tg_op when 'UPDATE' then to_jsonb(old) - tg_argv[1]::text[] end,
    -- a new chat is news to all its members: telling each of them of every other one would square a large group
    case when tg_op = 'INSERT' and tg_table_name = 'conversation_members' and exists (
      select from public.conversations where id = (line ->> 'conversation_id')::uuid and created_at = now())
      then array[line ->> 'user_id']::uuid[] end);
  notify realtime_changes;
  return null;
end $$;

-- Runs while the row and its surroundings still stand. What goes along with its conversation or call is not told singly.
create or replace function realtime.catch_delete() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  line jsonb := to_jsonb(old);
  readers uuid[];
begin
  if (line ->> 'conversation_id' is null
      or exists (select from public.conversations where id = (line ->> 'conversation_id')::uuid))
    and (line ->> 'call_id' is null
      or exists (select from public.audio_calls where id = (line ->> 'call_id')::uuid)) then
    readers := realtime.readers(tg_table_name, line);
    if cardinality(readers) > 0 then
      insert into realtime.changes ("table", type, old_record, readers)
        values (tg_table_name, 'DELETE', line - tg_argv[1]::text[], readers);
      notify realtime_changes;
    end if;
  end if;
  return old;
end $$;

-- One statement may delete many; no page holds more than the newest 600 messages of a chat.
create or replace function realtime.catch_deleted_messages() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into realtime.changes ("table", type, old_record, readers)
    select 'messages', 'DELETE', jsonb_build_object('id', m.id), array_agg(member.user_id)
    from (select * from gone where expires_at is null or expires_at > now() order by created_at desc limit 600) m
    join public.conversations c on c.id = m.conversation_id
    join public.conversation_members member on member.conversation_id = c.id
      and member.left_at is null and member.sees_since <= m.created_at
    group by m.id;
  if found then
    notify realtime_changes;
  end if;
  return null;
end $$;

create or replace function realtime.take_changes()
returns table (id bigint, schema text, "table" text, type text, commit_timestamp timestamptz, record jsonb,
  old_record jsonb, columns jsonb, readers uuid[], owner uuid)
language sql as $$
  with taken as (delete from realtime.changes returning *)
  select t.id, 'public', t."table", t.type, t.at, t.record, t.old_record, c.columns,
    coalesce(t.readers, realtime.readers(t."table", t.record)),
    (case t."table" when 'profiles' then coalesce(t.record, t.old_record) ->> 'id'
      when 'devices' then coalesce(t.record, t.old_record) ->> 'user_id'
      when 'conversation_members' then coalesce(t.record, t.old_record) ->> 'user_id' end)::uuid
  from taken t join realtime.columns c using ("table") order by t.id
$$;

create or replace function realtime.ended_sessions(sessions uuid[]) returns setof uuid
language sql stable as $$
  select session_id from private.ended_sessions where session_id = any (sessions)
$$;

-- The triggers, made anew at each start from the publication's list of tables.
do $$
declare
  feed record;
  -- changes of these columns alone are no news: heartbeats, and what a whole chat's past comes to
  quiet text[] := '{last_seen_at,seen_at,session_id,expires_at,sees_since}';
  arguments text;
  loud text;
begin
  delete from realtime.columns;
  for feed in
    select r.oid::regclass as name, r.relname as table,
      array_agg(a.attname::text) filter (where not visible) as hidden,
      array_agg(a.attname::text) filter (where not visible or not (r.relreplident = 'f' or r.relreplident = 'd' and a.attnum = any (k.indkey))) as unidentifying,
      array_agg(a.attname::text) filter (where visible and a.attname <> all (quiet)) as loud,
      jsonb_agg(jsonb_build_object('name', a.attname, 'type', t.typname) order by a.attnum) filter (where visible) as columns
    from pg_get_publication_tables('supabase_realtime') p
    join pg_class r on r.oid = p.relid
    join pg_index k on k.indrelid = r.oid and k.indisprimary
    join pg_attribute a on a.attrelid = r.oid and a.attnum > 0 and not a.attisdropped
    join pg_type t on t.oid = a.atttypid
    cross join has_column_privilege('authenticated', r.oid, a.attnum, 'select') visible
    group by r.oid, r.relname
  loop
    insert into realtime.columns values (feed.table, feed.columns);
    arguments := format('(%L, %L)', coalesce(feed.hidden, '{}'), coalesce(feed.unidentifying, '{}'));
    select string_agg(format('old.%I is distinct from new.%1$I', name), ' or ') into loud from unnest(feed.loud) name;

    execute format('create or replace trigger feed_insert after insert on %s for each row
      execute function realtime.catch_write%s', feed.name, arguments);
    execute format('create or replace trigger feed_update after update on %s for each row %s
      execute function realtime.catch_write%s', feed.name,
      case when feed.table in ('devices', 'messages', 'conversation_members') then format('when (%s)', loud) end, arguments);
    case feed.table
      when 'message_receipts' then null; -- only ever go with their message
      when 'messages' then
        execute format('create or replace trigger feed_delete after delete on %s referencing old table as gone
          for each statement execute function realtime.catch_deleted_messages()', feed.name);
      else
        execute format('create or replace trigger feed_delete before delete on %s for each row
          execute function realtime.catch_delete%s', feed.name, arguments);
    end case;
  end loop;
end $$;
