-- Bots and channels: kept in the clear, apart from the sealed chats. Only functions of the service reach these tables.

create schema cloud;
revoke all on schema cloud from public;

create function cloud.is_name(username text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select coalesce(char_length(username) between 5 and 32
    and translate(username, 'abcdefghijklmnopqrstuvwxyz0123456789_', '') = ''
    and translate(left(username, 1), 'abcdefghijklmnopqrstuvwxyz', '') = '', false)
$$;

/* One space of names for bots and channels. A name is never free again: old links would lead to a stranger. */
create table cloud.names (
  username text primary key check (cloud.is_name(username)),
  target_id uuid not null
);

create table cloud.bots (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references public.profiles on delete cascade,
  name text not null check (char_length(name) between 1 and 80),
  username text not null unique references cloud.names,
  description text not null default '',
  commands jsonb not null default '[]',
  avatar_file_id uuid,
  status text not null default 'active' check (status in ('active', 'paused', 'deleted')),
  -- a digest: the token itself is shown once
  token_hash text unique,
  webhook_url text,
  -- sealed
  webhook_secret text,
  last_delivery_at timestamptz,
  last_error jsonb,
  -- updates are numbered here, in the order in which they are committed
  last_update bigint not null default 0,
  created_at timestamptz not null default now()
);
create index bots_owner on cloud.bots (owner_id);

/* One person's chat with one bot, or a channel. */
create table cloud.chats (
  id uuid primary key default gen_random_uuid(),
  kind text not null check (kind in ('bot', 'channel')),
  bot_id uuid references cloud.bots on delete cascade,
  user_id uuid references public.profiles on delete cascade,
  owner_id uuid references public.profiles on delete set null,
  name text check (char_length(name) between 1 and 80),
  username text unique references cloud.names,
  description text not null default '',
  is_public boolean not null default false,
  -- whether those who come by an invitation wait for an administrator
  approval boolean not null default false,
  avatar_file_id uuid,
  status text not null default 'active' check (status in ('active', 'deleted')),
  activity text,
  activity_until timestamptz,
  created_at timestamptz not null default now(),
  -- of the newest message, which takes its time from here
  updated_at timestamptz not null default now(),
  unique (bot_id, user_id),
  check (case kind when 'bot' then bot_id is not null and user_id is not null and owner_id is null
    else bot_id is null and user_id is null and name is not null end)
);
create index chats_user on cloud.chats (user_id);
create index chats_owner on cloud.chats (owner_id);

/* Whoever belongs to a channel, the owner too; in a chat with a bot the person alone. */
create table cloud.members (
  chat_id uuid not null references cloud.chats on delete cascade,
  actor_kind text not null check (actor_kind in ('user', 'bot')),
  actor_id uuid not null,
  role text not null default 'subscriber' check (role in ('owner', 'admin', 'subscriber')),
  permissions text[] not null default '{}'
    check (permissions <@ array['publish', 'edit', 'delete', 'members', 'admins']),
  muted boolean not null default false,
  blocked boolean not null default false,
  -- stays when somebody was removed: no invitation lets them in again
  banned boolean not null default false,
  read_at timestamptz not null default now(),
  joined_at timestamptz not null default now(),
  primary key (chat_id, actor_kind, actor_id)
);
create index members_actor on cloud.members (actor_id, actor_kind);

create table cloud.messages (
  id uuid primary key default gen_random_uuid(),
  chat_id uuid not null references cloud.chats on delete cascade,
  sender_kind text not null check (sender_kind in ('user', 'bot')),
  sender_id uuid not null,
  text text not null default '',
  entities jsonb not null default '[]',
  media jsonb not null default '[]',
  reply_markup jsonb,
  reply_to_message_id uuid,
  pinned boolean not null default false,
  created_at timestamptz not null,
  edited_at timestamptz,
  unique (chat_id, created_at)
);

/* Times rise within a chat, in the order of commits: whoever pages by them misses nothing. */
create function cloud.place_message() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update cloud.chats set updated_at = greatest(clock_timestamp(), updated_at + interval '1 microsecond')
    where id = new.chat_id returning updated_at into new.created_at;
  return new;
end $$;
create trigger place_message before insert on cloud.messages
  for each row execute function cloud.place_message();

/* Its bytes lie in the media store, under the owner and the id. */
create table cloud.files (
  id uuid primary key,
  owner_kind text not null check (owner_kind in ('user', 'bot')),
  owner_id uuid not null,
  name text not null,
  mime_type text not null,
  byte_size bigint not null,
  created_at timestamptz not null default now()
);
create index files_owner on cloud.files (owner_id);

/* Whoever reads the chat may read the file. */
create table cloud.file_uses (
  file_id uuid not null references cloud.files on delete cascade,
  chat_id uuid not null references cloud.chats on delete cascade,
  primary key (file_id, chat_id)
);
create index file_uses_chat on cloud.file_uses (chat_id);

create table cloud.invites (
  id uuid primary key default gen_random_uuid(),
  chat_id uuid not null references cloud.chats on delete cascade,
  token uuid not null unique default gen_random_uuid(),
  approval_required boolean not null,
  created_by uuid not null,
  created_at timestamptz not null default now(),
  revoked_at timestamptz
);
create index invites_chat on cloud.invites (chat_id);

create table cloud.join_requests (
  id uuid primary key default gen_random_uuid(),
  chat_id uuid not null references cloud.chats on delete cascade,
  user_id uuid not null references public.profiles on delete cascade,
  invite_id uuid references cloud.invites on delete set null,
  state text not null default 'open' check (state in ('open', 'approved', 'declined')),
  created_at timestamptz not null default now()
);
create unique index join_requests_open on cloud.join_requests (chat_id, user_id) where state = 'open';
create index join_requests_user on cloud.join_requests (user_id);

/* Presses of a bot's buttons, until it answers. */
create table cloud.callbacks (
  id uuid primary key default gen_random_uuid(),
  chat_id uuid not null references cloud.chats on delete cascade,
  message_id uuid not null,
  user_id uuid not null references public.profiles on delete cascade,
  data text not null,
  text text,
  show_alert boolean not null default false,
  created_at timestamptz not null default now()
);
create index callbacks_chat on cloud.callbacks (chat_id);
create index callbacks_user on cloud.callbacks (user_id);

/* What a bot has still to hear. */
create table cloud.updates (
  bot_id uuid not null references cloud.bots on delete cascade,
  id bigint not null,
  payload jsonb not null,
  created_at timestamptz not null default now(),
  attempts int not null default 0,
  next_attempt_at timestamptz not null default now(),
  primary key (bot_id, id)
);

/* Where somebody stands in making a bot. */
create table cloud.dialogs (
  user_id uuid primary key references public.profiles on delete cascade,
  step text not null default 'menu' check (step in ('menu', 'bots', 'name', 'username', 'confirm')),
  version int not null default 1,
  draft jsonb not null default '{}'
);

/* The answers of changes, for those who ask again because they missed them. */
create table cloud.idempotency (
  user_id uuid not null,
  method text not null,
  key uuid not null,
  input_hash text not null,
  result jsonb,
  created_at timestamptz not null default now(),
  primary key (user_id, method, key)
);
create index idempotency_age on cloud.idempotency (created_at);

-- A hosted project opens whatever a migration makes.
revoke all on all tables in schema cloud from public, anon, authenticated;
revoke execute on all functions in schema cloud from public, anon, authenticated;
