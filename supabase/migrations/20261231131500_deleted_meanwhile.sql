-- A computer that was off may still hold what was deleted meanwhile. It asks for that when it is back.

alter table private.gone_messages add conversation_id uuid;
create index gone_messages_conversation on private.gone_messages (conversation_id, at);

-- What expired or was cleared with a long past goes by itself everywhere: only the rest names its chat.
create or replace function private.messages_deleted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into private.gone_messages (message_id, conversation_id)
    select gone.id, case when past.until is null and (gone.expires_at is null or gone.expires_at > now()) then c.id end
    from gone join public.conversations c on c.id = gone.conversation_id
      left join private.forgotten past on past.conversation_id = c.id and gone.created_at <= past.until
    on conflict do nothing;
  return null;
end $$;

/* In the caller's chats since a time of the service, with the time from which to ask next: a deletion that is just
   being written isn't told yet. */
create function public.get_deleted_messages(since timestamptz) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  return jsonb_build_object('next', now() - interval '1 minute', 'ids', (
    select coalesce(jsonb_agg(gone.message_id), '[]') from (
      select g.message_id from public.conversation_members m
        join private.gone_messages g on g.conversation_id = m.conversation_id
      where m.user_id = me and m.left_at is null and g.at >= since
      order by g.at desc limit 10000) gone));
end $$;
grant execute on function public.get_deleted_messages(timestamptz) to authenticated;
