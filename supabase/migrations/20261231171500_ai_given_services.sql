-- What somebody gave a room to use goes with them: nobody else could take it back.
create function private.services_leave_with_person() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.ai_room_connection_grants
    where conversation_id = new.conversation_id and granted_by = new.user_id;
  return null;
end $$;
create trigger services_leave_with_person after update of left_at on public.conversation_members for each row
  when (old.left_at is null and new.left_at is not null) execute function private.services_leave_with_person();
