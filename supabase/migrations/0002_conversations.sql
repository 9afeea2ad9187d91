-- Conversations, what is said in them, and the keys that open it.

create table public.conversations (
  id uuid primary key default gen_random_uuid(),
  kind text not null check (kind in ('direct', 'group', 'saved')),
  created_by uuid references public.profiles on delete set null,
  title_ciphertext text check (char_length(title_ciphertext) <= 4000),
  title_nonce text check (char_length(title_nonce) <= 200),
  title_aad text check (char_length(title_aad) <= 1000),
  retention_minutes integer check (retention_minutes between 1 and 60),
  retention_changed_at timestamptz,
  avatar_path text check (avatar_path ~ ('^groups/' || id || '/[0-9a-f-]{36}\.jpg$')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default clock_timestamp(),
  -- both people of a direct chat, so that there is only ever one
  direct_key text unique,
  history_cleared_at timestamptz,
  -- who was told last that the chat is theirs to key
  key_promised_at timestamptz
);
create index conversations_created_by on public.conversations (created_by);

create table public.conversation_members (
  conversation_id uuid references public.conversations on delete cascade,
  user_id uuid references public.profiles on delete cascade,
  role text not null default 'member' check (role in ('owner', 'admin', 'member')),
  can_manage_ai_agents boolean not null default false,
  can_manage_ai_project boolean not null default false,
  notification_sound_muted_indefinitely boolean not null default false,
  notification_sound_muted_until timestamptz,
  joined_at timestamptz not null default now(),
  -- messages from before are out of this member's sight
  sees_since timestamptz not null default now(),
  left_at timestamptz,
  primary key (conversation_id, user_id)
);
create index conversation_members_user on public.conversation_members (user_id, conversation_id) where left_at is null;

create table public.messages (
  id uuid primary key,
  -- no foreign key: a long past outlives its chat for a while, out of everybody's sight
  conversation_id uuid not null,
  sender_id uuid not null references public.profiles on delete cascade,
  kind text not null check (kind in ('text', 'image', 'video', 'audio', 'document')),
  ciphertext text not null,
  nonce text not null,
  aad text not null,
  encryption_version integer not null default 1,
  attachment_path text,
  attachment_nonce text,
  attachment_aad text,
  -- no foreign key: an answer may arrive before what it answers
  reply_to_id uuid,
  source_ai_video_job_id text,
  source_ai_brain_operation_id text,
  source_ai_brain_task_id text,
  created_at timestamptz not null,
  expires_at timestamptz,
  -- as the sender's page says, but a time that other pages can read
  edited_at timestamptz check (edited_at between 'epoch' and '9999-01-01'),
  -- stays empty: messages are really deleted
  deleted_at timestamptz,
  check (char_length(ciphertext) + char_length(nonce) + char_length(aad) <= 700000),
  check (num_nulls(attachment_path, attachment_nonce, attachment_aad) in (0, 3)),
  check (attachment_path = conversation_id || '/' || id)
);
create unique index messages_video_job on public.messages (conversation_id, source_ai_video_job_id)
  where source_ai_video_job_id is not null;
create unique index messages_brain_operation on public.messages (conversation_id, source_ai_brain_operation_id)
  where source_ai_brain_operation_id is not null;
create unique index messages_brain_task on public.messages (conversation_id, source_ai_brain_task_id)
  where source_ai_brain_task_id is not null;
create index messages_page on public.messages (conversation_id, created_at desc, id desc);
create index messages_expiry on public.messages (expires_at) where expires_at is not null;
create index messages_sender on public.messages (sender_id);

create table public.message_receipts (
  message_id uuid references public.messages on delete cascade,
  user_id uuid references public.profiles on delete cascade,
  delivered_at timestamptz not null default now(),
  read_at timestamptz,
  primary key (message_id, user_id)
);
create index message_receipts_user on public.message_receipts (user_id);

create table public.message_reactions (
  message_id uuid references public.messages on delete cascade,
  user_id uuid references public.profiles on delete cascade,
  emoji text not null check (char_length(emoji) between 1 and 64),
  primary key (message_id, user_id)
);
create index message_reactions_user on public.message_reactions (user_id);

-- The conversation's key, wrapped for one computer.
create table public.conversation_device_keys (
  conversation_id uuid references public.conversations on delete cascade,
  recipient_device_id uuid references public.devices on delete cascade,
  sender_device_id uuid not null,
  ephemeral_public_key text not null,
  key_ciphertext text not null,
  nonce text not null,
  aad text not null,
  encryption_version integer not null default 1,
  -- the key it was wrapped for: another one needs a new copy
  recipient_public_key text not null,
  primary key (conversation_id, recipient_device_id)
);
create index conversation_device_keys_device on public.conversation_device_keys (recipient_device_id);

create table public.conversation_key_requests (
  conversation_id uuid references public.conversations on delete cascade,
  recipient_device_id uuid references public.devices on delete cascade,
  requested_by uuid not null,
  requested_at timestamptz not null,
  primary key (conversation_id, recipient_device_id)
);
create index conversation_key_requests_device on public.conversation_key_requests (recipient_device_id);

create table public.ai_rooms (
  conversation_id uuid primary key references public.conversations on delete cascade,
  provider text not null default 'auto',
  team_mode text not null default 'auto',
  allow_web boolean not null default true,
  allow_images boolean not null default true,
  video_model_id text
);
alter table public.ai_rooms replica identity full;

create table private.unread (
  user_id uuid references public.profiles on delete cascade,
  message_id uuid references public.messages on delete cascade,
  conversation_id uuid not null,
  delivered boolean not null default false,
  primary key (user_id, message_id)
);
create index unread_conversation on private.unread (user_id, conversation_id);
create index unread_message on private.unread (message_id);
create index unread_undelivered on private.unread (user_id) where not delivered;

-- Chats, deleted ones too, with a past that is over: nobody sees it any more, and it is deleted little by little.
create table private.forgotten (
  conversation_id uuid primary key,
  until timestamptz not null
);

-- A message that was sent again after its deletion must not come back.
create table private.gone_messages (
  message_id uuid primary key,
  at timestamptz not null default now()
);
create index gone_messages_at on private.gone_messages (at);

-- Files of messages and photos. No foreign keys: the rows are how files without an owner are found.
create table private.media_objects (
  path text primary key,
  scope text not null check (scope in ('attachment', 'profile-avatar', 'group-avatar')),
  owner_id uuid not null,
  conversation_id uuid,
  message_id uuid,
  variant text not null default '',
  content_type text not null default 'application/octet-stream',
  byte_size bigint not null check (byte_size > 0),
  part_size integer,
  ready boolean not null default false,
  -- a message or a profile has shown it once
  named boolean not null default false,
  created_at timestamptz not null default now(),
  unique (conversation_id, message_id, variant)
);
create index media_objects_created on private.media_objects (created_at);
