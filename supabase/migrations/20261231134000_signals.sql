-- Signals tell the network addresses of those who talk: whoever has left the call, or was removed from the chat during
-- it, learns of no further ones.
create function private.my_present_calls() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select call_id from public.audio_call_participants
  where user_id = (select private.uid()) and status in ('invited', 'joined')
$$;
grant execute on function private.my_present_calls() to authenticated;

alter policy "meant for oneself" on public.audio_call_signals
  using (call_id in (select private.my_present_calls())
    and (sender_id = (select private.uid()) or target_user_id is null or target_user_id = (select private.uid())));
