-- Who may call themselves what, how often a password may be tried, and what a backup of keys must look like.

/* Nothing that could be seen: blanks, invisible signs and letters without a shape. */
create function private.is_blank(name text) returns boolean
language sql immutable set search_path = '' as $$
  select name !~ '[^\s\u0001-\u001f\u007f-\u00a0\u00ad\u034f\u061c\u115f\u1160\u1680\u17b4\u17b5\u180b-\u180f\u2000-\u200f\u2028-\u202f\u205f-\u206f\u2800\u3000\u3164\ufe00-\ufe0f\ufeff\uffa0\ufff0-\ufffb\U000e0000-\U000e0fff]'
$$;

/* Without signs that steer the writing or can't be seen: with them, one name could look like another. */
create function private.without_invisible(name text) returns text
language sql immutable set search_path = '' as $$
  select regexp_replace(name,
    '[\u0001-\u0008\u000e-\u001f\u007f-\u009f\u00ad\u0600-\u0605\u061c\u06dd\u070f\u180e\u200b-\u200f\u202a-\u202e\u2060-\u206f\ufeff\ufff9-\ufffb\U000e0001\U000e0020-\U000e007f]', '', 'g')
$$;

create or replace function private.new_account() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  told jsonb := new.raw_user_meta_data;
  handle text := coalesce(told ->> 'handle', 'u_' || left(replace(new.id::text, '-', ''), 22));
  name text := btrim(left(private.clean_name(private.without_invisible(told ->> 'display_name')), 80));
  registers boolean := coalesce(told ->> 'ruvo_entry_version' = '2', false);
begin
  -- functions give accounts their addresses later: one that was chosen freely could keep somebody else's from them
  if new.email <> '' then
    perform private.refuse('Регистрация по почте не ведётся.');
  end if;
  -- "анна" can't be told from "aннa"
  if registers and translate(handle, 'abcdefghijklmnopqrstuvwxyz0123456789_', '') <> '' then
    raise exception 'Логин может состоять из латинских букв, цифр и подчёркивания.' using hint = 'for_people';
  end if;
  perform private.free_abandoned_login(handle, told ->> 'registration');
  insert into public.profiles (id, handle, display_name, profile_name_required)
  values (new.id, handle, case when private.is_blank(name) then handle else name end, registers);
  return new;
end $$;

create or replace function public.save_profile_name(given_name text, family_name text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  first text := private.clean_name(given_name);
  last text := private.clean_name(family_name);
  joined text := btrim(first || ' ' || last);
  saved jsonb;
begin
  if private.is_blank(first) or last <> '' and private.is_blank(last) or char_length(joined) > 80
    or joined <> private.without_invisible(joined) then
    raise exception 'Имя должно содержать от 1 до 80 обычных символов.' using hint = 'for_people';
  end if;
  update public.profiles p set display_name = joined, first_name = first, last_name = nullif(last, ''),
      profile_name_required = false
    where id = me
    returning jsonb_build_object('id', p.id, 'display_name', p.display_name, 'handle', p.handle,
      'first_name', p.first_name, 'last_name', p.last_name) into saved;
  return saved;
end $$;

-- The 16 random bytes of the person's own computer. A shorter one could be a word that others know.
alter table public.profile_key_backups add constraint random_salt check (salt ~ '^[A-Za-z0-9+/]{22}==$') not valid;

-- One try counts in several places; when it was right, exactly its own marks go.
alter table private.attempts add column attempt uuid;

-- Twelve random digits can't be guessed, so nobody's wrong ones need to keep others from linking.
create or replace function public.claim_device_link(
  link_code text, target_device_id uuid, target_public_key text, target_device_name text, claim_secret text)
returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  link private.device_links;
begin
  if target_device_id is null or coalesce(target_public_key, '') !~ '^[A-Za-z0-9+/]{43}=$'
    or char_length(coalesce(claim_secret, '')) not between 16 and 200
    or char_length(coalesce(target_device_name, '')) not between 1 and 200
    or exists (select from public.devices where id = target_device_id) then
    raise exception 'Этот компьютер не удалось подключить. Начните заново.' using hint = 'for_people';
  end if;
  select * into link from private.device_links
    where code = link_code and state = 'waiting' and expires_at > now() for update;
  if link.id is null then
    raise exception 'Код не подошёл: он введён с ошибкой, устарел или уже использован.' using hint = 'for_people';
  end if;
  update private.device_links set state = 'claimed', device_id = target_device_id, device_name = target_device_name,
      device_public_key = target_public_key, claim_secret_hash = sha256(convert_to(claim_secret, 'UTF8'))
    where id = link.id;
  return jsonb_build_object('requestId', link.id, 'expiresAt', link.expires_at,
    'ownerHandle', (select handle from public.profiles where id = link.owner_id));
end $$;
drop sequence private.wrong_link_codes;
