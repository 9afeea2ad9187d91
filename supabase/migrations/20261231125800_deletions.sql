-- A hosted project tells every listener of each deleted row, by the row's identity. Where that names people or chats,
-- the row gets an identity that says nothing.
do $$
declare
  name text;
begin
  foreach name in array array['conversation_members', 'message_receipts', 'message_reactions', 'conversation_device_keys',
    'conversation_key_requests', 'audio_call_participants'] loop
    execute format('alter table public.%I add column row_id uuid not null default gen_random_uuid()', name);
    execute format('create unique index %I on public.%I (row_id)', name || '_identity', name);
    execute format('alter table public.%I replica identity using index %I', name, name || '_identity');
  end loop;
end $$;
