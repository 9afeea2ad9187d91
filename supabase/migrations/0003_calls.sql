-- Calls and the signals by which two pages find each other.

create table public.audio_calls (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references public.conversations on delete cascade,
  caller_id uuid not null references public.profiles on delete cascade,
  callee_id uuid references public.profiles on delete cascade,
  media_kind text not null check (media_kind in ('audio', 'video')),
  status text not null check (status in ('ringing', 'active', 'declined', 'missed', 'ended', 'failed')),
  created_at timestamptz not null default clock_timestamp(),
  answered_at timestamptz,
  ended_at timestamptz,
  last_heartbeat_at timestamptz not null default clock_timestamp()
);
-- pages listen by conversation, which the key alone does not tell
alter table public.audio_calls replica identity full;
create index audio_calls_history on public.audio_calls (conversation_id, created_at desc, id desc);
create index audio_calls_open on public.audio_calls (status) where status in ('ringing', 'active');
create index audio_calls_caller on public.audio_calls (caller_id);
create index audio_calls_callee on public.audio_calls (callee_id);

create table public.audio_call_participants (
  call_id uuid references public.audio_calls on delete cascade,
  user_id uuid references public.profiles on delete cascade,
  status text not null check (status in ('invited', 'joined', 'left', 'declined', 'missed')),
  joined_at timestamptz,
  left_at timestamptz,
  last_heartbeat_at timestamptz,
  primary key (call_id, user_id)
);
create index audio_call_participants_user on public.audio_call_participants (user_id);

create table public.audio_call_signals (
  id bigint generated always as identity primary key,
  call_id uuid not null references public.audio_calls on delete cascade,
  sender_id uuid not null references public.profiles on delete cascade,
  target_user_id uuid references public.profiles on delete cascade,
  kind text not null check (kind in ('offer', 'answer', 'ice')),
  payload jsonb not null check (octet_length(payload::text) <= 65536),
  created_at timestamptz not null default clock_timestamp()
);
create index audio_call_signals_call on public.audio_call_signals (call_id, id);
create index audio_call_signals_sender on public.audio_call_signals (sender_id);
create index audio_call_signals_target on public.audio_call_signals (target_user_id);

-- Apart from the call's own row: each change of that one makes open pages read their history anew.
create table private.call_heartbeats (
  call_id uuid references public.audio_calls on delete cascade,
  user_id uuid references public.profiles on delete cascade,
  at timestamptz not null default clock_timestamp(),
  primary key (call_id, user_id)
);
create index call_heartbeats_user on private.call_heartbeats (user_id);

create table private.call_history_hidden (
  user_id uuid references public.profiles on delete cascade,
  call_id uuid references public.audio_calls on delete cascade,
  conversation_id uuid not null,
  hidden_at timestamptz not null default clock_timestamp(),
  primary key (user_id, call_id)
);
create index call_history_hidden_call on private.call_history_hidden (call_id);
create index call_history_hidden_conversation on private.call_history_hidden (user_id, conversation_id);
