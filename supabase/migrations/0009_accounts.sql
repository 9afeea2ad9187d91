-- Accounts: handles, names, computers signed out from afar, and an account's end.

/* Nobody could ever sign in to such an account again. */
create function private.is_temporary(account uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce((select coalesce(encrypted_password, '') = '' and coalesce(phone, '') = ''
    from auth.users where id = account), true)
$$;

/* A registration whose first answer was lost: no page knows the account's session, so none has come forward with it. */
create function private.is_abandoned(account uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select p.profile_name_required and private.is_temporary(p.id)
    and not exists (select from public.profile_key_backups where user_id = p.id)
    and not exists (select from public.devices where user_id = p.id)
  from public.profiles p where p.id = account
$$;

create function public.is_handle_available(requested_handle text) returns boolean
language sql stable security definer set search_path = '' as $$
  select private.is_handle(requested_handle)
    and not exists (select from public.profiles where handle = requested_handle and not private.is_abandoned(id))
$$;

create function public.profile_entry_state(requested_handle text) returns text
language sql stable security definer set search_path = '' as $$
  select case
    when public.is_handle_available(requested_handle) then 'available'
    when exists (select from public.profiles p join auth.users u on u.id = p.id
      where p.handle = requested_handle and u.encrypted_password <> '') then 'password'
    else 'occupied' end
$$;

create function private.clean_name(name text) returns text
language sql immutable set search_path = '' as $$
  select btrim(regexp_replace(normalize(coalesce(name, '')), '[\s\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000\ufeff]+', ' ', 'g'))
$$;

create function public.save_profile_name(given_name text, family_name text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  first text := private.clean_name(given_name);
  last text := private.clean_name(family_name);
  joined text := btrim(first || ' ' || last);
  saved jsonb;
begin
  -- control characters and invisible ones could make one name look like another
  if first = '' or char_length(joined) > 80
    or joined ~ '[\u0001-\u001f\u007f-\u009f\u00ad\u0600-\u0605\u061c\u06dd\u070f\u180e\u200b-\u200f\u202a-\u202e\u2060-\u206f\ufeff\ufff9-\ufffb]' then
    raise exception 'Имя должно содержать от 1 до 80 обычных символов.';
  end if;
  update public.profiles p set display_name = joined, first_name = first, last_name = nullif(last, ''),
      profile_name_required = false
    where id = me
    returning jsonb_build_object('id', p.id, 'display_name', p.display_name, 'handle', p.handle,
      'first_name', p.first_name, 'last_name', p.last_name) into saved;
  return saved;
end $$;

/* Other people's groups outlive their owner; direct chats go for both. */
create function private.delete_account(account uuid) returns void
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
  delete from auth.users where id = account;
end $$;

/* At once for the computer that began: `registration` is a secret of its own. For others after an hour, since whoever
   registers at this moment looks just the same. */
create function private.free_abandoned_login(login text, registration text) returns void
language sql set search_path = '' as $$
  select private.delete_account(p.id) from public.profiles p join auth.users u on u.id = p.id
  where p.handle = login and private.is_abandoned(p.id)
    and (u.created_at < now() - interval '1 hour' or u.raw_user_meta_data ->> 'registration' = registration)
$$;

create function public.delete_current_anonymous_account() returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  if not private.is_temporary(me) then
    perform private.refuse('Профиль с паролем или телефоном удаляется только с подтверждением.');
  end if;
  perform private.delete_account(me);
  return true;
end $$;

create function private.sign_out_device(device uuid) returns void
language sql set search_path = '' as $$
  delete from public.device_voip_tokens where device_id = device;
  update public.devices set signed_out_at = now(), last_seen_at = 'epoch', push_token = null
    where id = device and signed_out_at is null
$$;

create function public.remote_sign_out_device(target_device_id uuid, current_device_id uuid) returns void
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
    raise exception 'Устройство уже отключено или не найдено';
  end if;
  perform private.sign_out_device(target_device_id);
  -- who stays signed in stands in the list of computers: a session without a row there would outlast every sign-out
  insert into private.ended_sessions (session_id)
    select s.id from auth.sessions s
    where s.user_id = me and s.id <> session and s.created_at < now() - interval '1 minute'
      and not exists (select from public.devices d where d.session_id = s.id)
    on conflict do nothing;
end $$;

grant execute on function
  public.is_handle_available(text),
  public.profile_entry_state(text)
to anon, authenticated;
grant execute on function
  public.save_profile_name(text, text),
  public.delete_current_anonymous_account(),
  public.remote_sign_out_device(uuid, uuid)
to authenticated;
