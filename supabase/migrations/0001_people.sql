-- People, their computers and what they keep on the server.

-- Nothing is open by default: every right below is given singly.
create schema private;
revoke all on schema public from public;
grant usage on schema public to anon, authenticated, service_role;
grant usage on schema private to anon, authenticated, service_role;
alter default privileges revoke execute on functions from public;
alter default privileges in schema public revoke all on tables from anon, authenticated;
alter default privileges in schema public revoke all on sequences from anon, authenticated;
alter default privileges in schema public revoke execute on functions from anon, authenticated;
alter default privileges in schema public grant all on tables to service_role;
alter default privileges in schema public grant execute on functions to service_role;
alter default privileges in schema private grant all on tables to service_role;
alter default privileges in schema private grant execute on functions to service_role;

-- The letters stand singly: a range would depend on the database's sort order.
create function private.is_handle(handle text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select coalesce(char_length(handle) between 3 and 24
    and translate(handle, 'abcdefghijklmnopqrstuvwxyz0123456789_абвгдежзийклмнопрстуфхцчшщъыьэюяёіїєґ', '') = '', false)
$$;

/* The name as typed on the other keyboard: "Ольга" is found by "ol", "Olga" by "ол". */
create function private.search_key(name text) returns text
language sql immutable strict parallel safe set search_path = '' as $$
  select translate(replace(replace(replace(replace(replace(replace(replace(replace(replace(replace(replace(replace(replace(
    lower(name),
    'щ', 'shch'), 'ё', 'yo'), 'ж', 'zh'), 'х', 'kh'), 'ц', 'ts'), 'ч', 'ch'), 'ш', 'sh'), 'ю', 'yu'), 'я', 'ya'),
    'є', 'ye'), 'ї', 'yi'), 'ь', ''), 'ъ', ''),
    'абвгґдезиійклмнопрстуфыэ', 'abvggdeziiyklmnoprstufye')
$$;

create table public.profiles (
  id uuid primary key references auth.users on delete cascade,
  handle text not null unique check (private.is_handle(handle)),
  display_name text not null check (char_length(display_name) between 1 and 80),
  first_name text,
  last_name text,
  profile_name_required boolean not null default false,
  bio text,
  avatar_path text check (avatar_path ~ ('^profiles/' || id || '/[0-9a-f-]{36}\.jpg$')),
  search_key text not null generated always as (private.search_key(display_name)) stored,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index profiles_handle_prefix on public.profiles (handle text_pattern_ops);
create index profiles_name_prefix on public.profiles (lower(display_name) text_pattern_ops);
create index profiles_search_key_prefix on public.profiles (search_key text_pattern_ops);

create table public.devices (
  id uuid primary key,
  user_id uuid not null references public.profiles on delete cascade,
  name text not null check (char_length(name) <= 200),
  platform text not null default 'desktop' check (char_length(platform) <= 40),
  notification_language text not null default 'ru' check (char_length(notification_language) <= 40),
  public_key text not null check (public_key ~ '^[A-Za-z0-9+/]{43}=$'),
  last_seen_at timestamptz not null default now(),
  push_token text,
  signed_out_at timestamptz,
  seen_at timestamptz,
  session_id uuid
);
-- open pages learn from the old row that nothing they care for has changed
alter table public.devices replica identity full;
create index devices_user on public.devices (user_id, last_seen_at desc);
create index devices_session on public.devices (session_id);

create table public.device_voip_tokens (
  device_id uuid primary key references public.devices on delete cascade,
  user_id uuid not null references public.profiles on delete cascade,
  token text not null,
  environment text not null,
  bundle_id text not null,
  updated_at timestamptz not null default now()
);
create index device_voip_tokens_user on public.device_voip_tokens (user_id);

create table public.profile_key_backups (
  user_id uuid primary key references public.profiles on delete cascade,
  version integer not null,
  algorithm text not null,
  kdf text not null,
  kdf_iterations integer not null,
  salt text not null,
  ciphertext text not null,
  nonce text not null,
  aad text not null,
  updated_at timestamptz not null
);

-- A computer that was signed out from afar: its tokens live on for a while, its rights don't.
create table private.ended_sessions (
  session_id uuid primary key,
  ended_at timestamptz not null default now()
);

create table private.attempts (
  bucket text not null,
  at timestamptz not null default clock_timestamp()
);
create index attempts_bucket on private.attempts (bucket, at);

create table private.device_links (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references public.profiles on delete cascade,
  purpose text not null default 'link' check (purpose in ('link', 'phone')),
  code text not null,
  state text not null default 'waiting' check (state in ('waiting', 'claimed', 'approved', 'consumed', 'cancelled')),
  expires_at timestamptz not null default now() + interval '10 minutes',
  device_id uuid,
  device_name text,
  device_public_key text,
  claim_secret_hash bytea,
  payload jsonb,
  transferred integer not null default 0,
  total integer not null default 0
);
create unique index device_links_open_code on private.device_links (code) where state in ('waiting', 'claimed', 'approved');
create index device_links_owner on private.device_links (owner_id);
create index device_links_device on private.device_links (device_id);

create table private.phone_settings (
  user_id uuid primary key references public.profiles on delete cascade,
  discoverable boolean not null default false
);

create table private.phone_contacts (
  user_id uuid references public.profiles on delete cascade,
  phone text,
  primary key (user_id, phone)
);
