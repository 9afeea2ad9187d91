-- Who may do what to which row. Helpers stand in `(select …)` or `in (select …)`, so that they run once for a statement.

-- The signed-in user; nobody when this computer was signed out from afar, whatever its token still says.
create function private.uid() returns uuid
language sql stable security definer set search_path = '' as $$
  select auth.uid() where not exists (
    select from private.ended_sessions e where e.session_id = (auth.jwt() ->> 'session_id')::uuid)
$$;

create function private.my_conversations() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select conversation_id from public.conversation_members where user_id = (select private.uid()) and left_at is null
$$;

create function private.my_groups(roles text[]) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select m.conversation_id from public.conversation_members m join public.conversations c on c.id = m.conversation_id
  where m.user_id = (select private.uid()) and m.left_at is null and m.role = any (roles) and c.kind = 'group'
$$;

create function private.my_calls() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select call_id from public.audio_call_participants where user_id = (select private.uid())
$$;

grant execute on function private.uid(), private.my_conversations(), private.my_groups(text[]), private.my_calls(),
  private.is_handle(text), private.search_key(text) to authenticated;

do $$
declare
  name text;
begin
  for name in select tablename from pg_tables where schemaname = 'public' loop
    execute format('alter table public.%I enable row level security', name);
  end loop;
end $$;

-- People. One's own rows are judged by the token alone, so that a signed-out computer still learns of it.
-- Others are known by their memberships, of which one only sees those in one's own conversations.

grant select, update (avatar_path, updated_at) on public.profiles to authenticated;
create policy "own and known people" on public.profiles for select to authenticated
  using (id = (select auth.uid()) or exists (
    select from public.conversation_members m where m.user_id = profiles.id and m.left_at is null));
create policy "own photo" on public.profiles for update to authenticated
  using (id = (select private.uid()));

grant select (id, user_id, name, platform, notification_language, public_key, last_seen_at, push_token, signed_out_at),
  insert (id, user_id, name, platform, notification_language, public_key, last_seen_at, push_token, signed_out_at),
  update (id, user_id, name, platform, notification_language, public_key, last_seen_at, push_token, signed_out_at)
  on public.devices to authenticated;
create policy "own and known people's" on public.devices for select to authenticated
  using (user_id = (select auth.uid()) or exists (
    select from public.conversation_members m where m.user_id = devices.user_id and m.left_at is null));
create policy "own computer" on public.devices for insert to authenticated
  with check (user_id = (select private.uid()));
create policy "own" on public.devices for update to authenticated
  using (user_id = (select private.uid()));

grant select, insert, update, delete on public.device_voip_tokens to authenticated;
create policy "own" on public.device_voip_tokens to authenticated
  using (user_id = (select private.uid()))
  with check (user_id = (select private.uid())
    and device_id in (select d.id from public.devices d where d.user_id = (select private.uid())));

grant select, insert, update on public.profile_key_backups to authenticated;
create policy "own" on public.profile_key_backups to authenticated
  using (user_id = (select private.uid()));

-- Conversations.

grant select (id, kind, created_by, title_ciphertext, title_nonce, title_aad, retention_minutes, retention_changed_at,
    avatar_path, created_at, updated_at),
  update (title_ciphertext, title_nonce, title_aad, avatar_path, updated_at),
  delete on public.conversations to authenticated;
create policy "members" on public.conversations for select to authenticated
  using (id in (select private.my_conversations()));
create policy "managers" on public.conversations for update to authenticated
  using (id in (select private.my_groups('{owner,admin}')));
create policy "either side, or the group's owner" on public.conversations for delete to authenticated
  using (case kind when 'group' then id in (select private.my_groups('{owner}'))
    else id in (select private.my_conversations()) end);

grant select on public.conversation_members to authenticated;
create policy "own and fellow members" on public.conversation_members for select to authenticated
  using (user_id = (select auth.uid()) or conversation_id in (select private.my_conversations()));

grant select, delete,
  insert (id, conversation_id, sender_id, kind, ciphertext, nonce, aad, encryption_version, attachment_path,
    attachment_nonce, attachment_aad, reply_to_id, source_ai_video_job_id, source_ai_brain_operation_id,
    source_ai_brain_task_id),
  update (ciphertext, nonce, aad, encryption_version, edited_at) on public.messages to authenticated;
-- what was said before somebody joined stays unseen: the conversation's key never changes, so nothing else protects it
create policy "members, since they joined" on public.messages for select to authenticated
  using ((expires_at is null or expires_at > now()) and conversation_id in (select private.my_conversations())
    and exists (select from public.conversation_members m where m.conversation_id = messages.conversation_id
      and m.user_id = (select private.uid()) and m.sees_since <= messages.created_at));
create policy "members, as themselves" on public.messages for insert to authenticated
  with check (sender_id = (select private.uid()) and conversation_id in (select private.my_conversations()));
create policy "own" on public.messages for update to authenticated
  using (sender_id = (select private.uid()) and conversation_id in (select private.my_conversations()));
create policy "own, to delete" on public.messages for delete to authenticated
  using (sender_id = (select private.uid()) and conversation_id in (select private.my_conversations()));

grant select on public.message_receipts to authenticated;
create policy "the sender" on public.message_receipts for select to authenticated
  using (exists (select from public.messages m where m.id = message_id and m.sender_id = (select private.uid())));

grant select, insert, update, delete on public.message_reactions to authenticated;
create policy "who sees the message" on public.message_reactions for select to authenticated
  using (exists (select from public.messages m where m.id = message_id));
create policy "own, on a visible message" on public.message_reactions for insert to authenticated
  with check (user_id = (select private.uid()) and exists (select from public.messages m where m.id = message_id));
create policy "own" on public.message_reactions for update to authenticated
  using (user_id = (select private.uid()) and exists (select from public.messages m where m.id = message_id));
create policy "own, to delete" on public.message_reactions for delete to authenticated
  using (user_id = (select private.uid()));

grant select (conversation_id, recipient_device_id, sender_device_id, ephemeral_public_key, key_ciphertext, nonce, aad,
  encryption_version) on public.conversation_device_keys to authenticated;
create policy "the recipient, while a member" on public.conversation_device_keys for select to authenticated
  using (conversation_id in (select private.my_conversations())
    and recipient_device_id in (select d.id from public.devices d where d.user_id = (select private.uid())));

grant select on public.conversation_key_requests to authenticated;
create policy "members" on public.conversation_key_requests for select to authenticated
  using (conversation_id in (select private.my_conversations()));

grant select, insert on public.ai_rooms to authenticated;
create policy "members" on public.ai_rooms for select to authenticated
  using (conversation_id in (select private.my_conversations()));
create policy "the group's owner" on public.ai_rooms for insert to authenticated
  with check (conversation_id in (select private.my_groups('{owner}')));

-- Calls.

grant select on public.audio_calls, public.audio_call_participants to authenticated;
create policy "who was called" on public.audio_calls for select to authenticated
  using (id in (select private.my_calls()));
create policy "who was called" on public.audio_call_participants for select to authenticated
  using (call_id in (select private.my_calls()));

grant select, insert (call_id, sender_id, target_user_id, kind, payload) on public.audio_call_signals to authenticated;
create policy "meant for oneself" on public.audio_call_signals for select to authenticated
  using (call_id in (select private.my_calls())
    and (sender_id = (select private.uid()) or target_user_id is null or target_user_id = (select private.uid())));
-- also while invited: the callee's page answers before its "accept" has come back
create policy "between people of an open call" on public.audio_call_signals for insert to authenticated
  with check (sender_id = (select private.uid())
    and exists (select from public.audio_calls c where c.id = call_id and c.status in ('ringing', 'active'))
    and exists (select from public.audio_call_participants p
      where p.call_id = audio_call_signals.call_id and p.user_id = sender_id and p.status in ('invited', 'joined'))
    and (target_user_id is null or exists (select from public.audio_call_participants p
      where p.call_id = audio_call_signals.call_id and p.user_id = target_user_id)));

-- Live marks of who is writing, on the topic `<word>:<conversation>:<user>`.

create function private.may_hear(topic text) returns boolean
language sql stable security definer set search_path = '' as $$
  select topic ~ '^[^:]+:[0-9a-f-]{36}:[0-9a-f-]{36}$'
    and split_part(topic, ':', 2) in (select conversation::text from private.my_conversations() conversation)
$$;

create function private.may_speak(topic text) returns boolean
language sql stable security definer set search_path = '' as $$
  select private.may_hear(topic) and split_part(topic, ':', 3) = private.uid()::text
$$;

grant execute on function private.may_hear(text), private.may_speak(text) to authenticated;
create policy "members hear" on realtime.messages for select to authenticated
  using (extension = 'broadcast' and private.may_hear((select realtime.topic())));
create policy "members speak for themselves" on realtime.messages for insert to authenticated
  with check (extension = 'broadcast' and private.may_speak((select realtime.topic())));
