-- Moved to two projects at the same time, a room would have ended up in both: the later move waits, and counts.
create or replace function private.room_joined_project() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform from public.conversations where id = new.conversation_id for no key update;
  delete from public.ai_project_rooms where conversation_id = new.conversation_id and project_id <> new.project_id;
  delete from public.ai_room_connection_grants g using public.ai_project_connections c
    where g.conversation_id = new.conversation_id and c.id = g.connection_id and c.project_id <> new.project_id;
  return null;
end $$;
