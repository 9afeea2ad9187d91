-- A schedule works in somebody's name. Once they have left the room, or Talvek, it is off, and shows it.
create function private.schedule_lost_person() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.next_run_at := null;
  new.trigger_definition := new.trigger_definition || '{"enabled": false}';
  new.policy := new.policy - 'automationAuthorization';
  return new;
end $$;
create trigger schedule_lost_person before update on public.ai_room_workflows for each row
  when (old.run_as is not null and new.run_as is null) execute function private.schedule_lost_person();

create or replace function private.brain_loses_member() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.cancel_ai_tasks(new.conversation_id, new.user_id);
  update public.ai_room_workflows set run_as = null
    where conversation_id = new.conversation_id and run_as = new.user_id;
  return null;
end $$;
