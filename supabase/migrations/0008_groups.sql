-- Groups: who is in, and who may say so.

create function public.create_group(
  member_ids uuid[], encrypted_title text, encrypted_title_nonce text, encrypted_title_aad text) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  others uuid[] := array(select distinct id from unnest(member_ids) id where id is distinct from me);
  created uuid;
begin
  if (select count(*) from public.profiles where id = any (others)) <> cardinality(others) then
    raise exception 'Пользователь не найден';
  end if;
  insert into public.conversations (kind, created_by, title_ciphertext, title_nonce, title_aad)
    values ('group', me, encrypted_title, encrypted_title_nonce, encrypted_title_aad) returning id into created;
  insert into public.conversation_members (conversation_id, user_id, role)
    select created, me, 'owner' union all select created, other, 'member' from unnest(others) other;
  return created;
end $$;

create function private.require_group_role(conversation uuid, roles text[], refusal text) returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  if conversation not in (select private.my_groups(roles)) then
    perform private.refuse(refusal);
  end if;
  return me;
end $$;

create function public.add_group_member(target_conversation_id uuid, target_user_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  joined timestamptz;
begin
  perform private.require_group_role(target_conversation_id, '{owner,admin}', 'Нет прав для приглашения участников');
  if not exists (select from public.profiles where id = target_user_id) then
    raise exception 'Пользователь не найден';
  end if;
  -- the row's lock keeps a message that is being sent either wholly before or wholly after the newcomer
  update public.conversations set updated_at = updated_at where id = target_conversation_id
    returning updated_at into joined;
  insert into public.conversation_members as member (conversation_id, user_id, joined_at, sees_since)
    values (target_conversation_id, target_user_id, joined, joined)
    on conflict (conversation_id, user_id) do update set role = 'member', can_manage_ai_agents = false,
      can_manage_ai_project = false, joined_at = joined, sees_since = joined, left_at = null
      where member.left_at is not null;
  if not found then
    raise exception 'Этот пользователь уже состоит в группе';
  end if;
end $$;

/* Rows and key copies stay, marked or hidden: deleting them would tell strangers' pages of it. */
create function private.end_membership(conversation uuid, member uuid) returns void
language plpgsql set search_path = '' as $$
begin
  update public.conversation_members set left_at = clock_timestamp()
    where conversation_id = conversation and user_id = member and left_at is null;
  delete from private.unread where user_id = member and conversation_id = conversation;
  perform private.leave_call(c.id, member) from public.audio_calls c
    where c.conversation_id = conversation and c.status in ('ringing', 'active');
end $$;

create function public.remove_group_member(target_conversation_id uuid, target_user_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.require_group_role(target_conversation_id, '{owner,admin}', 'Нет прав для удаления участников');
  if exists (select from public.conversation_members
    where conversation_id = target_conversation_id and user_id = target_user_id and role = 'owner') then
    perform private.refuse('Владельца группы нельзя удалить');
  end if;
  perform private.end_membership(target_conversation_id, target_user_id);
end $$;

create function public.leave_group(target_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_group_role(target_conversation_id, '{owner,admin,member}', 'Группа не найдена');
begin
  if private.my_role(target_conversation_id) = 'owner' then
    perform private.refuse('Владелец не может покинуть группу. Передайте владельца или удалите группу.');
  end if;
  perform private.end_membership(target_conversation_id, me);
end $$;

create function public.set_group_member_role(target_conversation_id uuid, target_user_id uuid, target_role text)
returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_group_role(
    target_conversation_id, '{owner}', 'Только владелец группы может менять администраторов');
begin
  if target_user_id = me then
    perform private.refuse('Роль владельца изменить нельзя');
  end if;
  if target_role is null or target_role not in ('admin', 'member') then
    raise exception 'Участник группы может быть администратором или обычным участником.';
  end if;
  update public.conversation_members
    set role = target_role, can_manage_ai_agents = false, can_manage_ai_project = false
    where conversation_id = target_conversation_id and user_id = target_user_id and left_at is null;
  if not found then
    raise exception 'Этот пользователь не состоит в группе';
  end if;
end $$;

create function public.set_group_member_ai_permissions(
  target_conversation_id uuid, target_user_id uuid, allow_ai_agents boolean, allow_ai_project boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  refusal text := 'Только владелец AI-комнаты может выдавать эти права';
  me uuid := private.require_group_role(target_conversation_id, '{owner}', refusal);
begin
  if not exists (select from public.ai_rooms where conversation_id = target_conversation_id) then
    perform private.refuse(refusal);
  end if;
  if target_user_id = me then
    perform private.refuse('Права владельца изменить нельзя');
  end if;
  update public.conversation_members
    set can_manage_ai_agents = coalesce(allow_ai_agents, false), can_manage_ai_project = coalesce(allow_ai_project, false)
    where conversation_id = target_conversation_id and user_id = target_user_id and left_at is null;
  if not found then
    raise exception 'Этот пользователь не состоит в группе';
  end if;
end $$;

grant execute on function
  public.create_group(uuid[], text, text, text),
  public.add_group_member(uuid, uuid),
  public.remove_group_member(uuid, uuid),
  public.leave_group(uuid),
  public.set_group_member_role(uuid, uuid, text),
  public.set_group_member_ai_permissions(uuid, uuid, boolean, boolean)
to authenticated;
