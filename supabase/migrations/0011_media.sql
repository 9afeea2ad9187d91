-- Rights to files. The files themselves lie in the media store; these rows say whose they are.

create function private.has_joined(person uuid, conversation uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.conversation_members
    where conversation_id = conversation and user_id = person and left_at is null)
$$;

/* A row, live or expired but not yet deleted, still shows the file. */
create function private.is_shown(file private.media_objects) returns boolean
language sql stable set search_path = '' as $$
  select case file.scope
    when 'attachment' then exists (select from public.messages m join public.conversations c on c.id = m.conversation_id
      where m.id = file.message_id)
    when 'profile-avatar' then exists (select from public.profiles where id = file.owner_id and avatar_path = file.path)
    else exists (select from public.conversations where id = file.conversation_id and avatar_path = file.path) end
$$;

/* Photos are for every signed-in user (people search shows strangers'), the rest for who sees the message or group. */
create function private.may_download(person uuid, file private.media_objects) returns boolean
language sql stable set search_path = '' as $$
  select file.ready and case file.scope
    when 'profile-avatar' then true
    when 'group-avatar' then private.has_joined(person, file.conversation_id)
    else file.owner_id = person or exists (
      select from public.messages m join public.conversation_members member using (conversation_id)
      where m.id = file.message_id and m.conversation_id = file.conversation_id
        and (m.expires_at is null or m.expires_at > now())
        and member.user_id = person and member.left_at is null and member.sees_since <= m.created_at) end
$$;

-- Begins or resumes an upload. `started_anew` when parts that lie there belong to a file of another size.
-- A file that somebody else began, or that a message already shows, is refused.
create function private.begin_upload(
  person uuid, file_path text, file_scope text, conversation uuid, message uuid, file_variant text, file_type text,
  bytes bigint, bytes_per_part integer, out started_anew boolean)
language plpgsql set search_path = '' as $$
declare
  file private.media_objects;
begin
  if file_scope <> 'profile-avatar' and not private.has_joined(person, conversation) then
    perform private.refuse('Чат не найден');
  end if;
  insert into private.media_objects
      (path, scope, owner_id, conversation_id, message_id, variant, content_type, byte_size, part_size)
    values (file_path, file_scope, person, conversation, message, coalesce(file_variant, ''), file_type, bytes, bytes_per_part)
    on conflict (path) do nothing;
  select * into file from private.media_objects where path = file_path for update;
  if file.owner_id <> person or private.is_shown(file) then
    perform private.refuse('Этот файл уже отправлен');
  end if;
  started_anew := file.byte_size <> bytes;
  if started_anew then
    update private.media_objects set byte_size = bytes, part_size = bytes_per_part, ready = false, created_at = now()
      where path = file_path;
  end if;
end $$;

/* Of these files, the ones that may go at once: no longer shown, and the person's own or theirs to manage. */
create function private.delete_media(person uuid, paths text[]) returns setof text
language sql set search_path = '' as $$
  delete from private.media_objects file
  where file.path = any (paths) and not private.is_shown(file)
    and (file.owner_id = person or exists (
      select from public.conversation_members m join public.conversations c on c.id = m.conversation_id
      where c.id = file.conversation_id and m.user_id = person and m.left_at is null
        and (c.kind <> 'group' or m.role in ('owner', 'admin'))))
  returning file.path
$$;

-- Files that nobody shows any more, or never did: an outbox may hold a finished upload for a month.
create function private.sweep_media() returns setof text
language sql set search_path = '' as $$
  delete from private.media_objects file
  where path in (select path from private.media_objects f
    where (f.named or f.created_at < now() - case f.scope when 'attachment' then interval '30 days' else interval '1 day' end)
      and not private.is_shown(f)
    limit 1000)
  returning file.path
$$;
